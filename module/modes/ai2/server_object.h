// The base of the monsters of the defence maps. Each kind is a class of its own, named after the kind, with a controller
// that has a behaviour tree, and mostly a weapon.
#pragma once

#include "ai/life.h"
#include "ai/server_object_ex.h"
#include "modes/ai2/grades.h"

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
    int m_nChildDamage = 0;
    int m_nTeamIndex = 0;    ///< of the start points
    int m_nStartPoint = 0;   ///< number of the one it came from
    int m_nRespawnRow = -1;  ///< of the rule; -1 for none
};

class AI2ServerObject : public WithLife<AIServerObjectEx, AI2MonsterLife> {
public:
    AI2ServerObject();

    void InitialUpdate(void* data, float value, bool aiObject) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    std::unique_ptr<AIObjectController> CreateController() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnPhaseReset() override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) override;
    bool HasReachedFinish() const override { return m_bFinished; }
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    /// Nobody. Kinds that strike back answer the base's, unless they hold a pending target.
    HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit) override;
    float GetCorpseDelay() const override { return m_fCorpseTime; }
    LTRotation GetFireRotation(AIWeapon* weapon, const LTVector& from) override;  ///< toward the target

    // How a kind gets its values: it overrides LoadKindRecord, which calls the base's, reads the scripts and ends with
    // ApplyGradeScale. The map's script may change them, and ApplyTuning converts them.

    void ApplyTuning() override;
    virtual void AfterPostLoadTuning() {}
    void SetGradeValues(const AI2GradeValues& grade) { m_Grade = grade; }
    void ApplyGradeScale();

    virtual bool CountsForRule() const { return m_bCounted; }       ///< is its death a kill
    virtual void DieAtFinish();                                     ///< it has got through to the core
    virtual void OnPartDestroyed(int aiIndex, int part) {}
    virtual void OnChildDamage(int amount) {}                       ///< hits of type 45 that it survives
    virtual void BossCarePayout(PlayerInformation& info);

    AI2ObjectController* GetAI2Controller() const;  ///< null before its first update
    AI2Weapon* GetAI2Weapon() const;                ///< the one in use, null for none
};
