/*
 * Keeps a monster's target and runs what goes on beside its behavior tree: jumps and steps aside.
 * The target is held twice: m_hTarget is the object, and m_hTargetCharacter is set only while that
 * object is a character. SetTarget and ClearTarget keep the two in step, and SetTarget hands the
 * new handle to the monster as well. UpdateTarget gives up one that is gone, and CanChangeTarget
 * decides whether a new one may replace it.
 */
#include "modes/ai2/controller.h"

#include "ai/behavior_tree.h"
#include "character/character_mgr.h"
#include "modes/ai2/defence_weapon.h"
#include "modes/ai2/server_object.h"
#include "modes/ai2/side_step.h"
#include "rules/participants.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"

#include <utility>

namespace {

constexpr int kTargetGone = 12;

bool IsLivingPlayer(const CCharacter* character) { return character && IsLiving(character->tCharacterIndex); }

}  // namespace

AI2ObjectController::AI2ObjectController(AI2ServerObject* owner) : AIObjectControllerEx(owner) {}
AI2ObjectController::~AI2ObjectController() = default;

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
    const int index = m_pOwnerEx->GetAIIndex();
    AIObjectControllerEx::Update();
    if (m_pOwnerEx->GetAIIndex() != index) return;  // that has ended the round
    // Carries on a jump already begun by a monster that is no longer alive.
    if (!m_pOwnerEx->IsAlive() && m_Jump.flightTime > 0) UpdateJump();
    if (m_pSideStep) m_pSideStep->Update(GetFrameTime());
}

// --- Its target

/// Cores and placed weapons are no characters: only a player who is gone or dead is given up here.
void AI2ObjectController::UpdateTarget(bool) {
    if (!m_hTarget) return;
    if (!g_pServer->ObjectOf(m_hTarget) || (m_hTargetCharacter && !IsLivingPlayer(GetTargetCharacter()))) ClearTarget();
}

void AI2ObjectController::ClearTarget() {
    AIObjectControllerEx::ClearTarget();
    m_hTargetCharacter = {};
}

CCharacter* AI2ObjectController::GetTargetCharacter() const {
    return m_hTargetCharacter ? g_pCharacterMgr->GetCharacterByHandle(m_hTargetCharacter) : nullptr;
}

bool AI2ObjectController::SetTarget(HOBJECT target, int kinds) {
    if (!target) {
        ClearTarget();
        return true;
    }
    const auto* const weapon = dynamic_cast<const CAI2DefenceWeapon*>(g_pServer->ObjectOf(target));
    // A weapon that is lifted or about to be removed is refused. The monster is told so, and the
    // present target stays.
    if (weapon && (weapon->m_bPickedUp || weapon->m_bRemoveRequested)) {
        m_pOwnerEx->OnTargetLost(target, kTargetGone);
        return false;
    }
    if (!CanChangeTarget(m_hTarget, target)) return false;
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(target);
    // Otherwise UpdateTarget would judge the new target by the former player, and clear it when he
    // dies. For a character the old value is left, as SetTargetCharacter still needs it.
    if (!character) m_hTargetCharacter = {};
    m_hTarget = target;
    m_pOwnerEx->SetTargetHandle(target);
    m_bHadTarget = true;
    if (character) SetTargetCharacter(character);
    return true;
}

// Only a living player can be taken. A present target that is no player is kept; a present player
// gives way to a nearer one. With him 300 away and the other 200, it is 40000 against 90000 and
// the target changes; at equal distance it stays.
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
    // Stops only when there was no character before. From one player to the next the monster keeps
    // going.
    if (!m_hTargetCharacter) StopOwner();
    m_hTargetCharacter = m_hTarget = character->m_hObject;
    m_pOwnerEx->SetTargetHandle(m_hTarget);
}

bool AI2ObjectController::IsTargetPlayer() const { return m_hTarget && HasObjectKindFlags(kKindPlayer, m_hTarget); }
bool AI2ObjectController::IsTargetPlayerOrWeapon() const {
    return m_hTarget && HasObjectKindFlags(kKindPlayer | kKindPlacedWeapon, m_hTarget);
}
bool AI2ObjectController::HasAttackTarget() { return IsTargetPlayer(); }

// True once for each change, as asking also remembers the present target. A second caller in the
// same frame would get false.
bool AI2ObjectController::TargetChanged() { return std::exchange(m_hLastSeenTarget, m_hTarget) != m_hTarget; }

bool AI2ObjectController::TakeAggressorTarget() {
    AI2ServerObject& monster = Monster();
    CCharacter* const aggressor = g_pCharacterMgr->GetCharacterByHandle(monster.m_hAggressor);
    if (IsLivingPlayer(aggressor) && aggressor->CanBeTargeted()) {
        SetTarget(monster.m_hAggressor, 0);
        return true;
    }
    // One who is gone, dead or can't be targeted is forgotten, so that he isn't taken up again
    // later.
    monster.m_hAggressor = {};
    return false;
}

// Null if nobody qualifies: slots below 8 and computer players are passed over. The first one
// found needs no comparison, as `best` means nothing until then.
CCharacter* AI2ObjectController::FindPlayerTarget() const {
    constexpr int kFirstSlot = 8;
    CCharacter* nearest = nullptr;
    float best = 0;
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        if (player.tCharacterIndex < kFirstSlot || player.IsComputerPlayer()) return;
        const float distance = VectorDistanceSqr(GetOwnerPosition(), player.GetPosition());
        if (nearest && distance >= best) return;
        nearest = &player;
        best = distance;
    });
    return nearest;
}

// --- Steps aside

void AI2ObjectController::CreateSideStep(const std::string& prefix) {
    // On other kinds of map m_pSideStep stays null, so each use has to ask for it. A second call
    // keeps the first one and its prefix.
    if (GetCurrentMapKind() == kMapKindBattleShip && !m_pSideStep)
        m_pSideStep = std::make_unique<CAI2_AISystem_SideStep>(prefix);
}

void AI2ObjectController::AddSideStepDamage(int amount) {
    // Hits during another action, or without a target to step aside from, are not added up.
    if (m_pSideStep && !IsBusy() && m_hTarget) m_pSideStep->AddDamage(amount, GetOwnerPosition(), GetTargetPosition());
}
