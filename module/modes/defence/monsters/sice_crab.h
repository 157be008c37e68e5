// A crab that follows its way and comes close to players. It has no claws to speak of: now and then it stops, turns to
// its target and blows a bubble at it, which bursts and leaves poison.
#pragma once

#include "ai/life.h"
#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/energy_speater.h"
#include "modes/defence/server_object.h"
#include "shell/timers.h"

class SiceCrabController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
};

struct SiceCrabLife {
    enum class Skill { Idle, Charging, Recovering };

    // From the scripts.

    float m_fSkillChance = 0;    ///< percent, in each frame after the interval
    float m_fChargeDefence = 0;  ///< what it takes of the damage meanwhile
    float m_fChargeTime = 0;     ///< ms, like the next one
    float m_fSkillInterval = 0;
    float m_fBubbleSpeed = 0;
    float m_fBubbleRadius = 0;
    float m_fBubbleDamage = 0;

    Skill m_eSkill = Skill::Idle;
    TimeController m_SkillTimer;
    float m_fUsualDefence = 1;
    bool m_bTargetLevel = false;  ///< its target stands about as high as itself
};

class SiceCrab : public WithLife<AI2ServerObject, SiceCrabLife> {
public:
    SiceCrab();
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnUpdate(float seconds) override;
    void UpdateMovement() override;
    float GetCurrentFireRange() override;  ///< how near it comes
    HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit) override;

private:
    bool IsTargetDead() const;
    bool CanStartSkill();
    void BeginSkill(Skill skill, float milliseconds);
    void StartCharge();
    void FaceTarget();
    void FireBubble();
};

/// The crab of this map doesn't carry it.
class SiceCrabWeapon : public ClawWeapon {
public:
    SiceCrabWeapon();
};

/// It flies straight on until it meets a player or a wall, or has come far enough.
class BubbleProjectile : public EnergySpeaterProjectile {
public:
    BubbleProjectile();
    void OnAllObjectsCreated() override;
    void Advance(float seconds) override;
    void SendCreateMessage() override;

private:
    bool IsStopped(const LTVector& position) const;
    void Burst();
    void HurtAllAround();

    LTVector m_vDirection;
    bool m_bBurst = false;
    float m_fLastPoison = 0;  ///< seconds since the burst
    float m_fPoisonDamage = 0;
    float m_fPoisonRadius = 0;
    float m_fPoisonInterval = 0;  ///< seconds
};
