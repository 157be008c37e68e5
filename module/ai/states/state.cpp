/*
 * Holds the steps that the AI states share: finding a target, noticing its loss and choosing a
 * skill. SelectMoveTarget proposes a character but leaves setting it to the calling state, while
 * SearchStructureTarget and CheckTargetLoss change the owner's target themselves. A null proposal
 * can also mean that the present target should stay. A monster without a leader passes its target
 * on to those linked to it during the selection.
 */
#include "ai/states/controller.h"

#include "ai/animation_names.h"
#include "ai/level/map_object_registry.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/skill_list.h"
#include "ai/states/state_steps.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"

namespace {

constexpr float kStructureSearchRange = 500;
constexpr std::uint32_t kChasePatience = 3000;  // ms

enum GiveUpMode : int { kGiveUpFarAway = 1, kGiveUpLater = 2 };

/// Those whom it leads want what it wants.
void ShareTarget(const AIServerObject& leader) {
    // An index of -1 also marks a monster with no link. Without this test a leader that has no
    // index would give its target to all the unlinked ones.
    if (!g_pAIServerObjectManager || leader.m_nOwnerIndex == -1) return;
    // Only a character is shared. For another target type the followers are given an empty handle.
    const HOBJECT target = leader.m_Target.m_eType == kAITargetCharacter ? leader.m_Target.m_hObject : HOBJECT{};
    for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
        if (auto* const monster = AsMonster(object); monster && monster->m_nLinkedAIIndex == leader.m_nOwnerIndex)
            monster->SetTarget(kAITargetCharacter, target);
}

}  // namespace

// The owner must be a monster: AsMonster converts it once here, and the methods below use m_pOwner
// without asking again.
AIState::AIState(bool moves, int kind, AIServerObjectBase* owner, AIObjectController* controller)
    : m_bMoveState(moves), m_eKind(kind), m_pOwner(AsMonster(owner)), m_pController(controller) {}
AIState::~AIState() = default;

// --- Targets

bool AIState::SearchStructureTarget() {
    // An object target is kept without a search. A character target doesn't stop it, so a
    // structure in range can take its place.
    if (IsObjectTargetType(m_pOwner->m_Target.m_eType)) return true;
    const AITargetRecord nearest =
        g_pAIMapObjectRegistry->FindNearestAITarget(m_pOwner->m_hObject, kStructureSearchRange);
    if (nearest.m_eType == kAITargetNone) return false;
    m_pOwner->SetTarget(nearest.m_eType, nearest.m_hObject);
    return true;
}

void AIState::CheckTargetLoss() {
    if (IsTargetInvalid()) m_pOwner->SetTarget(kAITargetNone, {});
    if (m_pOwner->m_Target.m_eType == kAITargetCharacter && IsChaseTimedOut()) m_pOwner->SetTarget(kAITargetNone, {});
}

bool AIState::IsTargetInvalid() {
    const AITargetRecord& target = m_pOwner->m_Target;
    if (IsObjectTargetType(target.m_eType)) return !IsWorldTargetAttackable(target.m_eType, target.m_hObject);
    // Having no target isn't a loss, so an empty record doesn't count as invalid.
    if (target.m_eType != kAITargetCharacter) return false;
    const CCharacter* const character = FindFighter(target.m_hObject);
    return !character || !character->IsAlive();
}

bool AIState::IsChaseTimedOut() {
    // The unsigned difference stays right when the millisecond counter wraps: a target set at
    // 4294967196 and checked at 100 gives 200.
    const std::uint32_t elapsed = g_pServer->Milliseconds() - m_pOwner->m_nTargetTime;
    const HOBJECT target = m_pOwner->m_Target.m_hObject;
    switch (m_pOwner->m_eTargetingSub) {
        case kGiveUpFarAway:
            // Both must hold: 3 seconds have passed and the feet are farther apart than
            // m_nTargetingParam. In the other mode the same field is a time in milliseconds.
            return target && elapsed >= kChasePatience &&
                   VectorDistance(GetFeet(m_pOwner->m_hObject), GetFeet(target)) >
                       static_cast<float>(m_pOwner->m_nTargetingParam);
        // Widened to a signed type, so that a negative parameter compares as less than the elapsed
        // time and not as a huge number.
        case kGiveUpLater: return std::int64_t{elapsed} >= m_pOwner->m_nTargetingParam;
        default: return false;
    }
}

CCharacter* AIState::FindTargetInRange(float range) const {
    const LTVector position = m_pOwner->CCharacter::GetPosition();
    // Takes the first one in the list who is within range, not the nearest.
    for (const PlayerInformation& entry : m_pOwner->m_listPlayerInfo) {
        CCharacter* const character = FindFighter(entry.hCharacter);
        LTVector place;
        if (character && character->IsAlive() && !character->m_bIgnoredByAI &&
            g_pServer->GetPosition(entry.hCharacter, place) && VectorDistance(position, place) <= range)
            return character;
    }
    return nullptr;
}

CCharacter* AIState::FindTargetInEngageRange() const { return FindTargetInRange(m_pOwner->m_fAttackRange); }

CCharacter* AIState::SelectMoveTarget() const {
    AIServerObject& owner = *m_pOwner;
    if (owner.m_eTargetingType == kTargetingNobody || owner.m_bHoldPosition) return nullptr;
    if (owner.m_eTargetingType == kTargetingOfLeader) {
        if (AIServerObject* const leader = owner.GetLinkedAIObject()) {
            // While the leader is in wall navigation its followers choose nobody. If it merely has
            // no living target, they go on to choose for themselves.
            if (leader->IsWallNavi()) return nullptr;
            if (CCharacter* const target = FindFighter(leader->m_Target.m_hObject); target && target->IsAlive())
                return target;
        }
    }
    if (owner.m_Target.m_eType == kAITargetCharacter || owner.m_Target.m_eType == kAITargetMonster) {
        const CCharacter* const target = FindFighter(owner.m_Target.m_hObject);
        // Already fighting another AI character: null tells the caller that there is no new
        // proposal.
        if (target && target->m_bAIObject) return nullptr;
    }
    CCharacter* target = owner.PickPlayerInfo(owner.m_eTargetingType);
    if (!target) {
        target = FindFighter(owner.m_hTargetRecord);
        // Whoever was found by sight before is taken again while he lives, even if he has left the
        // sight range. A new search by sight follows only when he no longer qualifies.
        if (target && target->IsAlive() && !target->m_bIgnoredByAI) return target;
        target = FindTargetInRange(RuleHook_GetRacingFactor63() * owner.m_fSightRange);  // scale of distances
        owner.m_hTargetRecord = target ? target->m_hObject : HOBJECT{};
    }
    // A monster that has a leader itself doesn't pass targets on, so sharing goes one step down
    // and no further.
    if (owner.m_nLinkedAIIndex == -1 && !owner.IsWallNavi()) ShareTarget(owner);
    return target;
}

// --- Skills

void AIState::ChooseSkill() {
    AIServerObject& owner = *m_pOwner;
    if (!owner.IsAlive() || !owner.m_pSkillList || !owner.m_pSkillList->IsEnabled()) return;
    if (!IsDone(owner.m_pTimer[kSkillTimer]) || owner.m_bSkillLock) return;
    Skill* const skill = owner.m_pSkillList->ChooseSkill();
    if (!skill) return;
    // A skill that isn't usable in action waits until the current attack is over. It isn't
    // remembered; the next call chooses afresh.
    if (skill->m_pInfo && !skill->m_pInfo->m_bUsableInAction && !IsDone(owner.m_pTimer[kAttackTimer])) return;
    if (owner.m_eMoveAnim == kAnimBossWithPartner) {
        const AIServerObject* const partner = owner.GetLinkedAIObject();
        // Of two linked bosses this one holds its skill back while the partner's attack timer
        // still runs.
        if (partner && partner->m_pTimer[kAttackTimer] && partner->m_pTimer[kAttackTimer]->IsRunning()) return;
    }
    owner.UseSkill(skill);
}
