// A piece of the level that can be shot to pieces, in three stages. The clients know the effects of each stage; the
// server counts the damage and does what a break does to the level.
#pragma once

#include "character/senders.h"
#include "world/level_object.h"

#include <array>
#include <cstdint>
#include <string>

/// Its roles in matches against monsters: breakable_ai.cpp
class Breakable : public LevelObject {
public:
    Breakable();
    ~Breakable() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    bool IsHurtBy(HOBJECT attacker) const override { return true; }
    bool IsDamageableBy(std::uint32_t who) const;  ///< DamageableBy
    bool IsActive() const { return m_bActive; }    ///< neither destroyed nor parked outside the level
    const LTVector& GetHomePosition() const { return m_vHomePosition; }

    // What the registry of the AI modes needs. A breakable has one role at most; -1: not this one.

    int GetDropIndex() const { return m_nDropIndex; }
    int GetBossIndex() const { return m_nBossIndex; }
    int GetBombIndex() const { return m_nBombIndex; }
    const LTVector& GetDims() const { return m_vDims; }

    void BreakDrop();               ///< one state further, and out of sight
    void DestroyByBoss(bool flag);  ///< unless it is broken already
    void ExplodeBomb(bool onlyPastLevel);
    void SetBombRespawn(float minimum, float maximum, int level);  ///< seconds after which it comes back
    void UpdateBombRespawn();
    void DestroyNoDeath();

    // For the mission cards of the Kings mode.

    void SetDestroyed();
    void ResetForMission();

private:
    enum State : std::uint32_t {
        kWhole = 0,
        kDestroyed = 3,  ///< after three stages
        kWaiting = 4,    ///< a replacement that isn't in its place yet
    };

    struct Stage {
        std::uint32_t m_nDamage = 0;  ///< that ends it
        std::string m_sSound, m_sEffect, m_sHitEffect, m_sBreakEffect;
    };

    /// When a bomb comes back. Times are seconds.
    struct BombRespawn {
        float m_fElapsed = 0;
        float m_fDelay = 0;
        float m_fMinimum = 0, m_fMaximum = 0;  ///< of the delay
        int m_nLevel = -1;                     ///< of the AI match in which it does
        bool m_bArmed = false;
    };

    void ReadProp(ObjectCreateInfo& info);
    void OnAllObjectsCreated() override;
    void SendCreateMessage();
    void Reset();
    void ForgetEvents();  ///< of the last round

    void OnHit(HOBJECT attacker, const DamageStruct& hit) override;
    void ApplyDamage(int amount);
    void ApplyStageDamage(std::uint32_t amount);
    bool CanTakeDamage() const;
    void OnDestroyed();
    Breakable* GetReplacement() const;  ///< null for none
    void SetShown(bool shown);          ///< a replacement, whole and in its place or hidden
    void SetVisible(bool visible);
    void SetSolid(bool solid);

    void SendState(HCLIENT client = {});  ///< a null client: to all
    void SendStateAt(const LTVector& position, HCLIENT client);
    void SendHPInfo();
    std::uint32_t GetFullHealth() const;
    void TellEventsOfEnd();  ///< the object that runs the map's events
    void Vanish();

    void EnterAIRole();
    void ParkForRole();
    void Park();  ///< outside the level, where nobody can damage it
    void TryBreakDrops();
    void BreakBomb();
    void StartFall();
    void OnTouch(HOBJECT object);

    std::uint32_t m_nState = 0;
    std::uint32_t m_nStateOfEvents = 0;  ///< that the level's events know: only a change is news to them
    std::uint32_t m_nStageDamage = 0;
    std::uint32_t m_nTotalDamage = 0;
    std::array<Stage, 3> m_Stages;
    std::uint32_t m_nDamageable = 3;       ///< DamageableBy
    std::uint32_t m_nSavedDamageable = 3;  ///< when damage is switched on again
    bool m_bDamageOff = false;
    bool m_bActive = true;
    bool m_bShowsHealth = false;

    std::string m_sSubEffect, m_sSubObject;  ///< an effect, and the object that shows it
    std::array<std::string, 8> m_asDamageSites;
    std::array<HOBJECT, 8> m_ahDamageSites;  ///< go off at the end of each stage
    std::string m_sReplacement;
    HOBJECT m_hReplacement;       ///< takes its place when it breaks
    bool m_bReplacement = false;  ///< it is one itself
    LTVector m_vHomePosition;
    std::int32_t m_nPolygonGroup = -1;  ///< of the navigation mesh: the way through it

    bool m_bFalls = false;  ///< instead of vanishing
    bool m_bFalling = false;
    bool m_bNoDeath = false;
    bool m_bArmed = false;  ///< damage can break the drop objects
    std::int32_t m_nDropIndex = -1;
    std::int32_t m_nBossIndex = -1;
    std::int32_t m_nBombIndex = -1;
    std::int32_t m_nTrooperIndex = -1;
    LTVector m_vDims;
    BombRespawn m_BombRespawn;
};
