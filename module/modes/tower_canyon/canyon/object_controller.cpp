/*
 * Drives a canyon monster by turning what happens to it into events for its state machine. Each
 * frame moves a jump on, carries out a requested warp, watches for the landing and sends a regular
 * tick. Targets may be players, wall cores or ridden towers, and the radius of a large target is
 * added to the ranges and to the blows alike. Damage builds up until the monster turns on whoever
 * struck last. State code can end the monster's life, so the frame's steps test for that before
 * they go on.
 */
#include "modes/tower_canyon/canyon/object_controller.h"

#include "ai/level/sl_node.h"
#include "ai/scripted/weapon.h"
#include "character/character.h"
#include "character/damage.h"
#include "modes/aimode/ride_tower.h"
#include "modes/tower_canyon/defense_core.h"
#include "modes/tower_canyon/monsters/common/leaps.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/rule.h"
#include "modes/tower_canyon/server_object.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"

namespace {

constexpr float kTickInterval = 1.2f;  // seconds
constexpr float kRideTowerRadius = 350;

/// Near the place where it has come into the level.
SLNode* FindWarpNode(const AI3ServerObject& monster) {
    // The search is centred on the monster's own spawn node, not on where it stands now. A missing
    // spawn node is reported to the rule. The result is null then, and callers have to test it.
    constexpr float kReach = 2500;
    const int number = monster.m_nSpawnNodeId;
    const HOBJECT home = FindSLNodeHandle(static_cast<std::int16_t>(number), kSLNodeTwister);
    LTVector position;
    if (g_pServer->GetPosition(home, position)) return FindRandomSLNodeInRadius(kSLNodeTwister, position, kReach);
    if (CAI3Base_GameRule* const rule = GetAI3Rule()) rule->ReportMissing("TwisterWayPoint " + std::to_string(number));
    return nullptr;
}

}  // namespace

AI3DezivIdovur_ObjectController::AI3DezivIdovur_ObjectController(AI3ServerObject* owner) : WithLife(owner) {
    m_bRequireLiveTarget = false;
}

// --- From frame to frame

void AI3DezivIdovur_ObjectController::Update() {
    // Compared again after the calls below that can run state code: when this life has ended
    // meanwhile, the rest of the frame must not touch its data.
    const SameLife sameLife(Monster());
    WithLife::Update();
    if (!sameLife) return;
    if (GetOwnerStateFlag() || m_Jump.flightTime > 0) UpdateJump();
    SetOwnerStateFlag(false);
    // The request is cleared before the event goes out, so a state that answers with RequestWarp
    // gets its new jump in the next update.
    if (std::exchange(m_bWarpRequested, false)) {
        // A refused warp also ends the wait for an earlier landing, so no kCanyonLanded follows
        // it.
        m_bLandingPending = TryWarp();
        SendEvent(m_bLandingPending ? kCanyonWarpBegun : kCanyonWarpRefused, 0);
    }
    if (sameLife) CheckLandingDone();
    if (!sameLife || (m_fTimeToTick -= GetFrameTime()) > 0) return;
    // The time starts afresh and the overshoot is dropped: with 0.02 seconds left and a frame of
    // 0.05, the next tick is again a full 1.2 seconds away.
    m_fTimeToTick = kTickInterval;
    SendEvent(kCanyonTick, 0);
}

void AI3DezivIdovur_ObjectController::Update(float seconds) {
    if (m_pOwnerEx->IsAlive()) FSM::Update(seconds);
}

/// The machine begins anew, too. A kind then changes to its first state.
void AI3DezivIdovur_ObjectController::Reset() {
    WithLife::Reset();
    FSM::Reset(false);
    if (!Monster().m_strScriptClass.empty()) Monster().GetScriptValue("ForcedAgroDamage", m_fForcedAgroDamage);
}

void AI3DezivIdovur_ObjectController::OnStateChanged(int index) {
    WithLife::OnStateChanged(index);
    Monster().ResetStuckCountdown();
}

// The sum is shared by all attackers, and the one whose hit fills it becomes the target. With a
// limit of 50, 20 from one and 35 from another turn it on the second. The sum then begins at 0 and
// the 5 above the limit are lost. A hit without an attacker can empty the sum, too, but leaves the
// target alone.
void AI3DezivIdovur_ObjectController::OnDamaged(HOBJECT attacker, const DamageStruct* hit) {
    WithLife::OnDamaged(attacker, hit);
    if (!hit) return;
    m_fDamageSum += hit->m_fDamageAmount;
    if (m_fDamageSum < m_fForcedAgroDamage) return;
    m_fDamageSum = 0;
    if (attacker) SetTarget(attacker, 0);
}

// --- Leaps to a place near its node

bool AI3DezivIdovur_ObjectController::TryWarp() {
    constexpr float kTimeRate = 15, kDegrees = 60, kAside = 200, kAbove = 200;
    AI3ServerObject& monster = Monster();
    const SLNode* const node = FindWarpNode(monster);
    if (!node) return false;
    // The point lies up to 200 to each side of the node and 200 above it, and the ground is then
    // looked for from there.
    const LTVector offset{GetRandomFloat(-kAside, kAside), kAbove, GetRandomFloat(-kAside, kAside)};
    return Leap(monster, monster.FindGroundPoint(node->GetPosition() + offset, false), kTimeRate, kDegrees);
}

void AI3DezivIdovur_ObjectController::CheckLandingDone() {
    // The flag starts out true, so the arrival after the spawn is reported in the same way as a
    // warp's. It falls before the event, which keeps one landing from being reported twice.
    if (!m_bLandingPending || IsLeaping(Monster())) return;
    m_bLandingPending = false;
    SendEvent(kCanyonLanded, 0);
}

// --- Its target: a player, a wall core or a tower with somebody in it

AI3DefenseCore* AI3DezivIdovur_ObjectController::GetTargetCore() const {
    return m_hTarget ? FindObject<AI3DefenseCore>(m_hTarget) : nullptr;
}

AIRideTower* AI3DezivIdovur_ObjectController::GetTargetRideTower() const {
    return m_hTarget ? FindRideTower(m_hTarget) : nullptr;
}

// Ranges count from the target's edge, not its middle: a range of 300 reaches 650 from a ridden
// tower. Players add nothing.
float AI3DezivIdovur_ObjectController::GetTargetRadius() const {
    if (const AI3DefenseCore* const core = GetTargetCore()) return core->GetRadius();
    return GetTargetRideTower() ? kRideTowerRadius : 0;
}

float AI3DezivIdovur_ObjectController::GetAttackRange(int attack) const {
    return WithLife::GetAttackRange(attack) + GetTargetRadius();
}

float AI3DezivIdovur_ObjectController::GetCurrentAttackRange() const {
    return WithLife::GetCurrentAttackRange() + GetTargetRadius();
}

void AI3DezivIdovur_ObjectController::UpdateTarget(bool dropInvalid) {
    if (!m_hTarget || !dropInvalid) return;
    const AI3DefenseCore* const core = GetTargetCore();
    CCharacter* const player = GetTargetCharacter();
    // A core needs health left, while a tower is valid as long as the lookup finds it. Computer
    // players are never kept as targets.
    const bool isValid = (core && core->GetHealth() > 0) || GetTargetRideTower() ||
                         (player && player->IsAlive() && player->CanBeTargeted() && !player->IsComputerPlayer());
    if (!isValid) ClearTarget();
}

bool AI3DezivIdovur_ObjectController::MayStopAtTarget() {
    if (!HasTarget()) return false;
    const LTVector target = GetTargetPosition();
    const auto wall = g_pServer->CastSegment(m_pOwnerEx->GetFirePosition(), target, kCastObjects | kCastIgnoreNonSolid,
                                             RayFilterObjectType2);
    // A core stands in its wall.
    return !wall || (GetTargetCore() && VectorDistance(wall->point, target) <= GetTargetRadius());
}

// --- Its blows

bool AI3DezivIdovur_ObjectController::CheckSequenceStep(AIWeapon* weapon) {
    auto* const delayed = dynamic_cast<AIWeaponEx*>(weapon);
    if (!delayed || !m_pOwnerEx->IsAlive()) return false;
    const int attack = delayed->GetAttackIndex();
    const int type = delayed->GetFireType(attack);
    // Shots only get leave to go on; no damage is dealt here. Custom blows are settled below, at
    // once and on the target alone.
    if (type == AIWeapon::kInstantFire || type == AIWeapon::kProjectileFire) return true;
    if (type != AIWeapon::kCustomFire || !HasTarget()) return false;
    const float reach = delayed->GetDamageRange(attack) + GetTargetRadius();
    // Height is ignored, and squares are compared to spare the root. A blow of range 200 reaches
    // 550 from a ridden tower.
    if (HorizontalDistanceSqr(GetTargetPosition(), m_pOwnerEx->GetPosition()) > reach * reach) return false;
    const auto damage = static_cast<float>(delayed->GetAttackDamage(attack));
    delayed->DealDamage(m_hTarget, delayed->GetDamageType(attack), damage, false);
    return true;
}

void AI3DezivIdovur_ObjectController::DamageAllInRadius(AI3ServerObject& attacker, float radius, float damage) {
    if (!attacker.IsAlive()) return;
    StrikePlayersAround(attacker, attacker.GetPosition(), radius, {.damage = damage, .weapon = 0});
}
