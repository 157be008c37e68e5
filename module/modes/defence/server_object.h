// The base of the monsters of the defence maps. Each kind is a class of its own, named after the kind, with a
// controller that has a behaviour tree, and mostly a weapon.
#pragma once

#include "ai/life.h"
#include "ai/scripted/server_object_ex.h"
#include "modes/defence/grades.h"

class AI2ObjectController;
class AI2Weapon;

/// What one life of such a monster changes.
struct AI2MonsterLife {
    AI2GradeValues m_Grade;
    HOBJECT m_hAggressor;      ///< the player who last hit it while he could be targeted
    HOBJECT m_hLeader;         ///< the monster that has called it
    bool m_bFinished = false;  ///< dies because it has got through
    bool m_bCounted = true;
    float m_fCorpseTime = 5;  ///< seconds
    int m_nTeamIndex = 0;     ///< of the start points
    int m_nStartPoint = 0;    ///< number of the one it came from
    int m_nRespawnRow = -1;   ///< of the rule; -1 for none

    // A boss pays who hurts it so much.

    int m_nBossCareDamage = 0;  ///< 0: it doesn't
    int m_nBossCareFuel = 0;
};

class AI2ServerObject : public WithLife<AIServerObjectEx, AI2MonsterLife> {
public:
    AI2ServerObject();

    void InitialUpdate(void* data, float value, bool aiObject) override;
    virtual const char* GetWeaponClass() const { return nullptr; }  ///< null: it has none
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    std::unique_ptr<AIObjectController> CreateController() override;
    void Update() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnPhaseReset() override;
    void Unpark(const LTVector& position);  ///< it waited outside the level, and walks on from there
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool IsItsEnd(const DamageStruct& hit) const;  ///< the match itself kills it: no armour helps
    /// After each hit that it survives, whatever that has cost; `isTaken` is false when it was refused. Kinds answer
    /// here instead of in OnHurt.
    virtual void OnHit(const DamageStruct& hit, bool isTaken) {}
    bool HasReachedFinish() const override { return m_bFinished; }
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    /// Nobody. Kinds that strike back answer the base's, unless they hold a pending target.
    HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit) override;
    float GetCorpseDelay() const override { return m_fCorpseTime; }
    LTRotation GetFireRotation(AIWeapon* weapon, const LTVector& from) override;  ///< toward the target
    void RequestStopAttack() override;                                            ///< it walks on: a begun blow lands
    void AddDamageToPlayerInfo(CCharacter* character, int amount) override;

    // How it gets on. Its grade stays while special ammunition slows it down.

    void MoveStep() override;
    float GetMoveSpeed() override;
    bool FollowPath(const LTVector& target, bool* reachesTarget = nullptr) override;
    void AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon) override;
    void UpdateSlowEffects() override;

    // How a kind gets its values: it overrides LoadKindRecord, which calls the base's, reads the scripts and ends with
    // ApplyGradeScale. The map's script may change them, and ApplyTuning converts them. The grade makes m_nMaxHealth of
    // m_nHP, which itself stays as the scripts have it.

    void ApplyTuning() override;
    virtual void AfterPostLoadTuning() {}
    void SetGradeValues(const AI2GradeValues& grade) { m_Grade = grade; }
    void ApplyGradeScale();
    /// What the scripts of all kinds have: "Crawler_HP", "Crawler_MoveSpeed", "Crawler_Fuel", "Crawler_CoreDamage".
    void ReadKindValues(const std::string& kind, float usualSpeed = 500, float speedUnit = 1);

    virtual bool CountsForRule() const { return m_bCounted; }  ///< is its death a kill
    virtual void DieAtFinish();                                ///< it has got through to the core
    virtual void OnPartDestroyed(int aiIndex, int part) {}
    virtual void BossCarePayout(PlayerInformation& info);

    AI2ObjectController* GetAI2Controller() const;  ///< null before its first update
    AI2Weapon* GetAI2Weapon() const;                ///< the one in use, null for none
};
