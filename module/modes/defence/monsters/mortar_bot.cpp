/*
 * Runs a robot that has to recover after it lands and that fires in two steps. The end of the ship
 * jump starts the recovery timer, which blocks movement, velocity updates and firing. A shot first
 * stores where the target is and starts a named timer; when that ends, the gun throws at the
 * stored place.
 */
#include "modes/defence/monsters/mortar_bot.h"

#include "ai/animation_names.h"
#include "ai/scripted/inventory.h"
#include "character/damage.h"
#include "modes/defence/monsters/common/ship_landing.h"
#include "modes/defence/monsters/common/tree.h"
#include "protocol/game_objects.h"
#include "shell/class_registration.h"
#include "shell/math.h"

namespace {

constexpr char kShotTimer[] = "ShotMortarBotGun";

}  // namespace

/// It aims, and a second later shoots at that place, wherever the target is by then.
class MortarBotGun : public EnergySpeaterGun {
public:
    void LoadTuning() override;
    // The second between aiming and throwing counts as striking, too. Otherwise the gun would look
    // idle with a shot still to come.
    bool IsStriking() const override { return EnergySpeaterGun::IsStriking() || IsTimerRunning(kShotTimer); }
    const char* GetProjectileClass() const override { return "MortarBotProjectile"; }

protected:
    void LaunchProjectile() override;

private:
    // Carries the place from LaunchProjectile to the timer callback. There is room for one shot at
    // a time.
    LTVector m_vAimPoint;
};

struct MortarBotProjectile : EnergySpeaterProjectile {
    MortarBotProjectile() {
        m_nObjectKind = kObjectMortarBotProjectile;
        m_bHasReservedWord = true;
    }
};

REGISTER_CLASS(MortarBot);
REGISTER_CLASS(MortarBotGun);
REGISTER_CLASS(MortarBotProjectile);

// --- The robot

std::unique_ptr<AIObjectController> MortarBot::CreateController() {
    return std::make_unique<MortarBotController>(this);
}

void MortarBot::UpdateWallJump() {
    constexpr std::uint32_t kRecovery = 1500;  // ms
    if (UpdateShipJump(*this, "M-Rezen", "M-Rezen2")) m_Recovery.Start(kRecovery);
}

void MortarBot::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    if (HasJustEnded(m_Recovery)) PlayMoveAnimation(*this);
}

void MortarBot::UpdateMovement() {
    if (!m_Recovery.IsRunning()) WithLife::UpdateMovement();
}

void MortarBot::ResendVelocity() {
    // Held back together with UpdateMovement, or the velocity could still be sent while the robot
    // recovers.
    if (!m_Recovery.IsRunning()) WithLife::ResendVelocity();
}

/// It steps aside sooner than others: each hit counts twice.
void MortarBot::OnHit(const DamageStruct& hit, bool isTaken) {
    if (AI2ObjectController* const controller = GetAI2Controller()) controller->AddSideStepDamage(hit.m_fDamageAmount);
    WithLife::OnHit(hit, isTaken);
}

bool MortarBot::CanFire() { return !m_Recovery.IsRunning() && !IsAttacking(); }

// --- What drives it

void MortarBotController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    // The rest comes before the inherited branches, so that they wait until it can fire.
    tree.RestUnless({[this] { return static_cast<MortarBot&>(Monster()).CanFire(); }});
    AddBranches(tree);
}

// --- Its gun

/// What its own names don't say is as the energy speater has it.
void MortarBotGun::LoadTuning() {
    EnergySpeaterGun::LoadTuning();
    ReadGunValues("MortarBot");
    // The callback holds the gun, not the point, so it throws at what m_vAimPoint is when the
    // timer ends.
    m_pInventory->BindTimerCallback(kShotTimer, [this] { Throw(m_vAimPoint); });
}

void MortarBotGun::LaunchProjectile() {
    constexpr float kAimTime = 1;  // seconds
    // Without a target there is neither an animation nor a timer, and an earlier aim point stays.
    if (!FaceTarget()) return;
    m_pOwner->BroadcastAnimation(kAnimSkill2, GetRotationForward(GetFireRotation(m_pOwner->GetFirePosition())));
    // A target that runs on at 400 cm a second is 400 cm away from this place when the shell is
    // thrown.
    m_vAimPoint = m_pOwner->GetTargetPosition();
    m_pInventory->SetTimer(kAimTime, false, kShotTimer);
}
