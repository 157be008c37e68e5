// What drives the canyon's monsters that think in states. They also go for wall cores and ridden towers.
#pragma once

#include "modes/tower_canyon/controller.h"

class AI3DefenseCore;
class AIRideTower;

/// What the states of their machines hear.
enum CanyonEvent : int {
    kCanyonWarpBegun = 1000,
    kCanyonWarpRefused = 1001,
    kCanyonLanded = 1002,  ///< after its spawn, and after each warp
    kCanyonTick = 1003,    ///< every 1.2 seconds
};

struct CanyonMonsterMind {
    bool m_bWarpRequested = false;
    bool m_bLandingPending = true;
    float m_fTimeToTick = 1.2f;      ///< seconds
    float m_fDamageSum = 0;          ///< since it last turned on an attacker
    float m_fForcedAgroDamage = 50;  ///< who has hurt it so much becomes its target
};

class AI3DezivIdovur_ObjectController : public WithLife<AI3ObjectController, CanyonMonsterMind> {
public:
    explicit AI3DezivIdovur_ObjectController(AI3ServerObject* owner);

    using FSM::Reset;
    using WithLife::Reset;
    using WithLife::Update;
    void Update() override;
    void Update(float seconds) override;  ///< the machine's: only while the monster lives
    void Reset() override;
    void OnStateChanged(int index) override;
    bool CheckSequenceStep(AIWeapon* weapon) override;
    float GetAttackRange(int attack) const override;
    float GetCurrentAttackRange() const override;
    void OnDamaged(HOBJECT attacker, const DamageStruct* hit) override;
    void UpdateTarget(bool dropInvalid) override;
    bool MayStopAtTarget() override;  ///< no wall stands between them

    void RequestWarp() { m_bWarpRequested = true; }  ///< with the next update it jumps to a place near its node
    bool TryWarp();                                  ///< at once; false when it doesn't jump
    void CheckLandingDone();                         ///< sends kCanyonLanded once it stands
    AI3DefenseCore* GetTargetCore() const;           ///< null for other targets, as the next one
    AIRideTower* GetTargetRideTower() const;
    float GetTargetRadius() const;  ///< cm that a large target adds to all ranges

    /// Hurts all who live around the attacker, while he lives himself.
    static void DamageAllInRadius(AI3ServerObject& attacker, float radius, float damage);
};
