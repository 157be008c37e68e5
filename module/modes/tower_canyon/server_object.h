// The base of the monsters of tower and canyon. Each kind is a class of its own, and a script class of the same or of
// another name says how strong it is. Scripts make its weapons anew with each life.
#pragma once

#include "ai/life.h"
#include "ai/scripted/server_object_ex.h"

#include <map>
#include <string>

class AI3ObjectController;

/// What one life of such a monster changes.
struct AI3MonsterLife {
    bool m_bGroggy = false;          ///< players' hits do more
    bool m_bSummoned = false;        ///< another monster has called it: it doesn't count for the level
    float m_fStuckCountdown = 25;    ///< seconds
    LTVector m_vStuckCheckPosition;  ///< where it was when that was last looked at
    float m_fPlayerBonusScale = 1;   ///< on what players' growth adds to their hits
    std::map<std::string, int, std::less<>> m_NamedValues;
};

class AI3ServerObject : public WithLife<AIServerObjectEx, AI3MonsterLife> {
public:
    AI3ServerObject();

    std::unique_ptr<AIObjectController> CreateController() override;
    void Update() override;
    void Reset() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    virtual bool IsMarkedHit(const DamageStruct& hit) { return false; }  ///< the attacker sees that it was special
    void ScaleDamage(int& damage) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void DescribeDeath(const CCharacter* killer, GAMEPROTO_SC_PLAYERDIE& notice) override;
    void AddDamageToPlayerInfo(CCharacter* character, int amount) override;
    float GetCorpseDelay() const override { return m_fRemovalDelay; }
    void SyncToClient(HCLIENT client) override;
    void SendRespawnData() override;

    void SetVelocityToward(const LTVector& point, float speed) override;
    bool FollowPath(const LTVector& target, bool* reachesTarget = nullptr) override;
    float GetSearchRange() const override;
    using WithLife::SetCurrentWeapon;
    void SetCurrentWeapon(AIWeapon* weapon) override;
    void DelayedAttack(AIWeapon* weapon) override;
    void SetWeaponBonusDamage(int damage) override;

    /// The script class makes it what it is: its member "Respawn" sets values and adds weapons. A kind that has more to
    /// read overrides this, calls the base's, and then reads.
    void CallScriptRespawn() override;
    void ApplyTuning() override;
    void SetAgroType(int first, int later, bool searchWithTarget) override;

    /// What the grade of the match adds to single skills. The first value of a name stays.
    void SetNamedValue(const std::string& name, int value) override;
    int GetNamedValue(const std::string& name) override;  ///< 0 for none

    AI3ObjectController* GetAI3Controller() const;  ///< null before its first update
    void ResetStuckCountdown() { m_fStuckCountdown = m_fStuckLifeTime; }

    // What a kind sets in its constructor.

    int m_nBossIndex = -1;             ///< 0 to 5 for the bosses of the tower
    float m_fRemovalDelay = 5;         ///< seconds that its corpse lies there
    float m_fUsualStuckLifeTime = 25;  ///< where the scripts don't say more
    bool m_bFaceMoveDirection = true;  ///< it looks where it goes

    float m_fStuckLifeTime = 25;  ///< seconds that it may stand still before it goes; 0: for ever

private:
    bool IsStuck();
};
