/*
 * Holds the target, the jumps and the side steps of a defence monster, beneath the behaviour tree
 * that Init builds. SetTarget is the gate for a new target: it asks CanChangeTarget, writes the
 * handle here and in the monster, and for a player goes on to SetTargetCharacter. UpdateTarget
 * later checks the stored handles and lets go of what has died or been taken away. The monster's
 * m_hAggressor feeds both TakeAggressorTarget and AddSideStepDamage, so it has to be set before
 * either is called.
 */
#include "modes/defence/controller.h"

#include "ai/fight_tools.h"
#include "ai/scripted/behavior_tree.h"
#include "character/character_mgr.h"
#include "modes/defence/defence_weapon.h"
#include "modes/defence/server_object.h"
#include "modes/defence/side_step.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace {

// Passed to the monster's OnTargetLost when SetTarget turns down a placed weapon that is picked up
// or waiting for its removal.
constexpr int kTargetGone = 12;

bool IsLivingPlayer(const CCharacter* character) { return character && IsLiving(character->tCharacterIndex); }

/// Whether there is still something to go for. Cores and placed weapons are no characters.
bool IsStillThere(HOBJECT target) {
    const BaseClass* const object = g_pServer->ObjectOf(target);
    if (!object) return false;
    if (HasObjectKindFlags(kKindPlayer, target)) return IsLivingPlayer(dynamic_cast<const CCharacter*>(object));
    const auto* const weapon = dynamic_cast<const CAI2DefenceWeapon*>(object);
    // A weapon that is picked up keeps its object, so finding the object is not enough. Anything
    // else that is no player, such as the core, counts for as long as its object exists.
    return !weapon || (!weapon->m_bPickedUp && !weapon->m_bRemoveRequested);
}

}  // namespace

AI2ObjectController::AI2ObjectController(AI2ServerObject* owner) : AIObjectControllerEx(owner) {}
AI2ObjectController::~AI2ObjectController() = default;

// The cast holds because the constructor takes nothing but an AI2ServerObject as owner.
AI2ServerObject& AI2ObjectController::Monster() const { return static_cast<AI2ServerObject&>(*m_pOwnerEx); }

bool AI2ObjectController::Init() {
    BuildBehaviorTree();
    OnTreeBuilt();
    return true;
}

void AI2ObjectController::Reset() {
    AIObjectControllerEx::Reset();
    m_hLastSeenTarget = {};
    if (m_pSideStep) m_pSideStep->Reset();
}

void AI2ObjectController::Update() {
    // Taken before the base update, which can end the round; when the check fails afterwards,
    // nothing more of the monster is touched in this frame.
    const SameLife sameLife(*m_pOwnerEx);
    AIObjectControllerEx::Update();
    if (!sameLife) return;  // that has ended the round
    // Carries on the flight of a monster that died in mid-jump.
    if (!m_pOwnerEx->IsAlive() && m_Jump.flightTime > 0) UpdateJump();
    if (m_pSideStep) m_pSideStep->Update(GetFrameTime());
}

// --- Its target

/// Nobody tells it of a player's death. Whom it holds for later goes the same way, or it would never strike back again.
void AI2ObjectController::UpdateTarget(bool) {
    // A reference, so that the assignment below clears the monster's own field.
    HOBJECT& pending = m_pOwnerEx->m_hPendingTarget;
    if (pending && !IsStillThere(pending)) pending = {};
    if (m_hTarget && !IsStillThere(m_hTarget)) ClearTarget();
}

void AI2ObjectController::ClearTarget() {
    AIObjectControllerEx::ClearTarget();
    m_hTargetCharacter = {};
}

bool AI2ObjectController::SetTarget(HOBJECT target, int kinds) {
    if (!target) {
        ClearTarget();
        return true;
    }
    // Tested before CanChangeTarget, so that the monster hears of the lost weapon even where a
    // kind would accept weapons.
    if (HasObjectKindFlags(kKindPlacedWeapon, target) && !IsStillThere(target)) {
        m_pOwnerEx->OnTargetLost(target, kTargetGone);
        return false;
    }
    if (!CanChangeTarget(m_hTarget, target)) return false;
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(target);
    // With a core or a weapon as target no player is held any more, so the next player taken makes
    // the monster stop first, as after having no target.
    if (!character) m_hTargetCharacter = {};
    m_hTarget = target;
    m_pOwnerEx->SetTargetHandle(target);
    m_bHadTarget = true;
    if (character) SetTargetCharacter(character);
    return true;
}

// A target that is no player is never given up for one here, and a player only for one who is
// strictly nearer. With the present one at 500 and the other at 400, 160000 < 250000 lets the
// change through. At equal distance it is refused, and so is the same player again.
bool AI2ObjectController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    CCharacter* const candidate = g_pCharacterMgr->GetCharacterByHandle(other);
    if (!IsLivingPlayer(candidate)) return false;
    if (!present) return true;
    if (!HasObjectKindFlags(kKindPlayer, present)) return false;
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(present);
    const LTVector position = GetOwnerPosition();
    return !character || VectorDistanceSqr(position, candidate->GetPosition()) <
                             VectorDistanceSqr(position, character->GetPosition());
}

void AI2ObjectController::SetTargetCharacter(CCharacter* character) {
    if (!character) return ClearTarget();
    // It stops only when it turns to a player from having none; a change from one player to
    // another goes on without a halt.
    if (!m_hTargetCharacter) StopOwner();
    m_hTargetCharacter = m_hTarget = character->m_hObject;
    m_pOwnerEx->SetTargetHandle(m_hTarget);
}

bool AI2ObjectController::IsTargetPlayer() const { return m_hTarget && HasObjectKindFlags(kKindPlayer, m_hTarget); }
bool AI2ObjectController::IsTargetPlayerOrWeapon() const {
    return IsTargetPlayer() || (m_hTarget && HasObjectKindFlags(kKindPlacedWeapon, m_hTarget));
}
bool AI2ObjectController::HasAttackTarget() { return IsTargetPlayer(); }

// Stores the present target and compares it with the one stored before. Losing the target counts
// as a change too, and a change that is undone between two calls goes unnoticed.
bool AI2ObjectController::TargetChanged() { return std::exchange(m_hLastSeenTarget, m_hTarget) != m_hTarget; }

bool AI2ObjectController::TakeAggressorTarget() {
    AI2ServerObject& monster = Monster();
    CCharacter* const aggressor = g_pCharacterMgr->GetCharacterByHandle(monster.m_hAggressor);
    if (IsLivingPlayer(aggressor) && aggressor->CanBeTargeted()) {
        // The answer of SetTarget is not passed on: true means that the aggressor can be gone for,
        // even if a nearer player stays the target.
        SetTarget(monster.m_hAggressor, 0);
        return true;
    }
    monster.m_hAggressor = {};
    return false;
}

CCharacter* AI2ObjectController::FindPlayerTarget() const {
    CCharacter* nearest = nullptr;
    float best = 0;
    ForEachPerson(IsLiving, [&](CCharacter& player) {
        if (player.tCharacterIndex < kFirstAIModeSlot) return;
        const float distance = VectorDistanceSqr(GetOwnerPosition(), player.GetPosition());
        // The first one found is taken whatever his distance, as best has no meaning until then.
        // At equal distances the earlier one stays.
        if (nearest && distance >= best) return;
        nearest = &player;
        best = distance;
    });
    return nearest;
}

// --- Jumps

namespace {

/// How far it is out of the box, from a place in it.
float WayOut(const LTVector& from, const LTVector& direction, const LTVector& centre, const LTVector& dims) {
    float way = std::numeric_limits<float>::max();
    // Per axis, the distance to the face that lies ahead; dims are half sizes. From x 400 with the
    // centre at 500, a half size of 150 and direction 1 it is 100 + 150 = 250, with direction -1
    // it is -100 + 150 = 50. The smaller of the two axes is where the line leaves the box.
    for (const auto axis : {&LTVector::x, &LTVector::z})
        if (direction.*axis != 0)
            way = std::min(way, (centre.*axis - from.*axis) / direction.*axis + dims.*axis / std::abs(direction.*axis));
    return way;
}

}  // namespace

void AI2ObjectController::SetJump(const LTVector& target, float timeRate, float angle, float launchSpeed) {
    m_pOwnerEx->StopCurrentAttack();
    AIObjectControllerEx::SetJump(target, timeRate, angle, launchSpeed);
}

/// It lands behind the volume. The arc is as high as that asks for, and as quick as a fall.
bool AI2ObjectController::PlanJumpOver(const LTVector& centre, const LTVector& dims) {
    constexpr float kFall = 980;  // cm/s²
    constexpr float kClearance = 200;
    if (!CanJump() || IsBusy()) return false;
    const LTVector position = GetOwnerPosition();
    LTVector forward = GetRotationForward(m_pOwnerEx->GetRotation());
    forward.y = 0;
    const float way = WayOut(position, Normalize(forward), centre, dims) + m_pOwnerEx->m_fBodyRadius;
    // Written as a negation so that NaN fails as well. The upper bound is the full diagonal of the
    // box, which also rejects the huge value that WayOut gives without a direction.
    if (!(way > 0 && way < 2 * VectorLength(dims))) return false;
    const float height = centre.y + dims.y - position.y + kClearance;
    // An arc of height h over a distance d starts at a slope of 4h/d. A box top 200 above the
    // monster gives h = 400, and with d = 400 the angle is atan(4), about 76 degrees. A box top
    // below the monster still gets an arc of 200. The time rate is 2 when the arc gravity is 245,
    // as 980 / 245 = 4.
    SetJump(m_pOwnerEx->FindGroundPoint(position + forward * way, false), std::sqrt(kFall / m_pOwnerEx->m_fArcGravity),
            std::atan2(4 * std::max(height, kClearance), way), 0);
    return true;
}

// --- Steps aside

void AI2ObjectController::CreateSideStep(const std::string& prefix) {
    // On other maps the pointer stays null, and whatever uses the side step here checks for that.
    if (GetCurrentMapKind() == kMapKindBattleShip && !m_pSideStep)
        m_pSideStep = std::make_unique<CAI2_AISystem_SideStep>(prefix);
}

/// Away from who shoots at it, not from the core that it walks to.
void AI2ObjectController::AddSideStepDamage(float amount) {
    // The negated test drops NaN along with zero and negative amounts.
    if (!m_pSideStep || IsBusy() || !(amount > 0)) return;
    CCharacter* const aggressor = g_pCharacterMgr->GetCharacterByHandle(Monster().m_hAggressor);
    if (IsLivingPlayer(aggressor))
        m_pSideStep->AddDamage(ToWholeDamage(amount), GetOwnerPosition(), aggressor->GetPosition());
}
