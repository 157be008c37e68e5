// It strikes at who is near, and lobs shots at the others. A hit may make it raise its shield: then it only runs after
// whoever has hurt it. Hits on the shield always do less.

#include "ai/scripted/weapon.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/tower_canyon/monsters/common/throws.h"
#include "modes/tower_canyon/monsters/common/troopers.h"
#include "protocol/game_objects.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/random.h"

class SkullTrooperProjectile : public ThrownProjectile {
public:
    SkullTrooperProjectile() {
        m_nObjectKind = kObjectSkullTrooperProjectile;
        m_nSearchFilter = kFindPlayers | kFindCores;
        m_eDamageType = kDamageShot;
        m_bFallsToGround = false;
    }
};
// Launch asks for this class by its name as a string, so both have to change together.
REGISTER_CLASS(SkullTrooperProjectile);

namespace {

constexpr int kShieldNode = 8;  // part of the body

struct SkullTrooperMind {
    // Of its scripts.
    float m_fGunChance = 0;  ///< 0 to 1: that it takes its gun in the middle of a fight
    float m_fShieldChance = 0;
    float m_fShieldDamageRate = 0;
    float m_fShieldSpeedRate = 0;
    float m_fShieldTime = 0;  ///< seconds
};

// A state machine on top of the gunman's: it fights with claws, changes to the gun and back, and
// runs with its shield for a while. Ticks and the event of a shot drive the change between claws
// and gun; a hit from outside raises the shield.
class SkullTrooperController : public WithLife<GunmanController, SkullTrooperMind> {
public:
    using WithLife::WithLife;
    bool Init() override;
    void Reset() override;
    bool CheckSequenceStep(AIWeapon* weapon) override;
    void RaiseShield(HOBJECT attacker);

private:
    // Follows the inherited kTakesGun directly; another state added behind that one would get the
    // same number.
    enum State { kShields = kTakesGun + 1 };
    enum Attack { kBlow, kShot };
    static constexpr int kHasFired = 0;  // event

    // Needs both the reach of the shot and a gun that is ready.
    bool CanUseGun() override { return IsTargetInAttackRange(kShot) && IsGunReady(); }
    void Fight();
    bool ThinkOfGun(int event);
    void GoWithGun();
    bool UseGun(int event);
    void Launch(const AIWeaponEx& gun);
    void BeginShield();
    void RunWithShield();
};

bool SkullTrooperController::Init() {
    // The time of the last blow is set on leaving and on entering, so that a new fight is not
    // taken for a stalled one because of an old blow.
    const auto endFight = [this] {
        m_nLastBlow = g_pServer->Milliseconds();
        CancelAttack(kBlow);
    };
    const auto beginFight = [this] {
        m_nLastBlow = g_pServer->Milliseconds();
        SetWeaponAttackIndex(kBlow);
    };
    DefineFirstStates();
    DefineState(kFights, {.begin = beginFight,
                          .update = [this] { Fight(); },
                          .end = endFight,
                          .event = [this](int event, int) { return ThinkOfGun(event); }});
    DefineState(kTakesGun, {.begin = [this] { SetWeaponAttackIndex(kShot); },
                            .update = [this] { GoWithGun(); },
                            .end = [this] { CancelAttack(kShot); },
                            .event = [this](int event, int) { return UseGun(event); }});
    // However the state ends, by time or for want of a target, the normal speed comes back here.
    DefineState(kShields, {.begin = [this] { BeginShield(); },
                           .update = [this] { RunWithShield(); },
                           .end = [this] { Monster().SetMoveSpeedRate(1); }});
    DefineState(kDead, {});
    return true;
}

void SkullTrooperController::Reset() {
    WithLife::Reset();
    // In the pool it stays without settings and without a first state.
    if (IsInPool()) return;
    ReadScriptClassValues(Monster().m_strScriptClass, {{"Melee_GunProbability", &m_fGunChance, 0},
                                                       {"Shield_Probability", &m_fShieldChance, 0},
                                                       {"Shield_DamageRate", &m_fShieldDamageRate, 0},
                                                       {"Shield_SpeedRate", &m_fShieldSpeedRate, 0},
                                                       {"Shield_Duration", &m_fShieldTime, 0}});
    FSM::ChangeState(kAppears);
}

// --- With its claws

void SkullTrooperController::Fight() {
    // No moving, turning or striking while it is busy or has no prey.
    if (IsBusy() || !FindsPrey()) return;
    m_Chaser.Update(*this, false);
    FaceTarget();
    AttackIfInRange(kBlow);
}

/// Now and then: when its blows lead to nothing, when the gun is ready, or just so.
bool SkullTrooperController::ThinkOfGun(int event) {
    // Considered only on ticks, and not before the time-out has passed in this state.
    if (event != kCanyonTick || m_fTimeInState < m_fMeleeTimeOut) return false;
    // Stalled means that no blow was made for the length of the time-out, or that the target is
    // out of reach.
    const bool isStalled = HasPassed(m_nLastBlow, m_fMeleeTimeOut) || !IsInMeleeRange();
    const bool wantsGun = IsGunReady() || GetRandomFloat(0, 1) <= m_fGunChance;
    if (isStalled || wantsGun) return FSM::ChangeState(kTakesGun);
    // Starts the wait anew: with a time-out of 5 seconds and no reason to change, it thinks of the
    // gun again 5 seconds later, not on the next tick.
    m_fTimeInState = 0;
    return false;
}

// --- With its gun

void SkullTrooperController::GoWithGun() {
    if (!FindsPrey()) return;
    m_Chaser.Update(*this, true);
    FaceTarget();
}

bool SkullTrooperController::UseGun(int event) {
    // Launch sends this event. If the gun can't be used again at once, it goes back to its claws
    // without waiting for a tick.
    if (event == kHasFired && !CanUseGun()) FSM::ChangeState(kFights);
    if (event != kCanyonTick) return false;
    // It shoots only where the chaser lets it stop.
    if (CanUseGun() && m_Chaser.m_bMayStop) {
        StartAttack(kShot);
        m_nLastGun = g_pServer->Milliseconds();
        return true;
    }
    // It stays while an attack is running, or while the gun is ready and the target too far for
    // blows. Otherwise the claws serve better.
    const bool waits = IsAttacking() || (IsGunReady() && !IsInMeleeRange());
    return !waits && FSM::ChangeState(kFights);
}

bool SkullTrooperController::CheckSequenceStep(AIWeapon* weapon) {
    // Read before the base handles the step, after which the weapon may be on another attack or
    // gone with this life.
    const int attack = weapon ? weapon->GetAttackIndex() : -1;
    const SameLife sameLife(Monster());
    if (!WithLife::CheckSequenceStep(weapon)) return false;
    // The step did happen, so the answer is still true, but nothing of the old life may be
    // touched.
    if (!sameLife) return true;
    // Only a step that the base lets pass counts as a blow, and ThinkOfGun measures its stall from
    // here.
    if (attack == kBlow) m_nLastBlow = g_pServer->Milliseconds();
    if (const auto* const gun = dynamic_cast<const AIWeaponEx*>(weapon); gun && attack == kShot) Launch(*gun);
    return true;
}

void SkullTrooperController::Launch(const AIWeaponEx& gun) {
    constexpr LTVector kMuzzle{0, 10, 0};
    ProjectileLaunch shot = GetThrow(gun, kShot);
    // Aims at where the target is now; the rest of the throw comes from the gun's values for this
    // attack.
    shot.target = Monster().GetTargetPosition();
    ThrowFrom(Monster(), "SkullTrooperProjectile", Monster().GetFirePosition() + kMuzzle, shot);
    // Comes last, since UseGun may leave the gun state in answer.
    SendEvent(kHasFired, 0);
}

// --- With its shield

void SkullTrooperController::RaiseShield(HOBJECT attacker) {
    // While the shield is up, further hits neither prolong it nor change whom it chases. With a
    // chance of 0.3, about three hits in ten raise it.
    if (GetState() == kShields || GetRandomFloat(0, 1) > m_fShieldChance) return;
    // Set before the state changes, because running with the shield stops as soon as there is no
    // target.
    SetTarget(attacker, 0);
    FSM::ChangeState(kShields);
}

void SkullTrooperController::BeginShield() {
    // The shield can go up in the middle of either attack, so both are called off.
    CancelAttack(kBlow);
    CancelAttack(kShot);
    SetWeaponAttackIndex(kBlow);
    Monster().SetMoveSpeedRate(m_fShieldSpeedRate);
    // If nothing ends it sooner, it goes back to deciding after the shield time.
    SetTimedNextState(kDecides, m_fShieldTime);
}

// It only chases here and starts no attack.
void SkullTrooperController::RunWithShield() {
    if (HasTarget())
        m_Chaser.Update(*this, false);
    else
        FSM::ChangeState(kDecides);
}

}  // namespace

class SkullTrooper : public LeapingTrooper {
public:
    SkullTrooper() {
        m_strTypeName = "SkullTrooper";
        m_fRemovalDelay = 1.2f;
    }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<SkullTrooperController>(this);
    }
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) override;

private:
    // Null without a controller or with one of another kind, so callers check it.
    SkullTrooperController* Mind() const { return dynamic_cast<SkullTrooperController*>(m_pController.get()); }
};
REGISTER_CLASS(SkullTrooper);

bool SkullTrooper::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // The amount is changed in the hit itself before the base works with it: at a rate of 0.25, a
    // hit of 40 goes on as 10.
    if (const auto* const mind = Mind(); mind && hit.m_nHitNode == kShieldNode)
        hit.m_fDamageAmount *= mind->m_fShieldDamageRate;
    return LeapingTrooper::ApplyDamage(attacker, hit);
}

/// It runs after whoever has placed a gun, not after the gun.
void SkullTrooper::OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) {
    LeapingTrooper::OnHurt(attacker, hit, damage);
    auto* const mind = Mind();
    // Hits on the shield do not raise it. The target is resolved before RaiseShield, which gets
    // the attacker as it stands after that.
    if (mind && hit.m_nHitNode != kShieldNode && ResolveTarget(attacker, hit)) mind->RaiseShield(attacker);
}
