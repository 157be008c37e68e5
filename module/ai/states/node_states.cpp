/*
 * Gives monsters their way from numbered respawn points and steers a boss that chases late in its
 * fight. The random state draws a new point on each request or asks the running skill for one. The
 * pattern state waits briefly after Enter, copies the points of its bonus round pattern and hands
 * them out in order; once they are used up, the question whether it has finished kills the
 * monster. The boss state lays paths through ChooseApproach and StartChase.
 */
#include "ai/states/node_states.h"

#include "ai/fight_tools.h"
#include "ai/level/map_tables.h"
#include "ai/manager/bonus_patterns.h"
#include "ai/path_tools.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/skills/arena_skills.h"
#include "ai/skills/steered_skills.h"
#include "ai/states/state_steps.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/utils.h"

namespace {

constexpr float kPatternWarmUp = 0.5f;  // seconds

BonusRoundPatterns g_BonusRoundPatterns("AI_BossArena");

// The pointer leads into the manager's own data; the callers copy the position at once and don't
// keep it. They must expect null.
const LTVector* FindRespawnPosition(int number) {
    const AIRespawnPointData* const point =
        g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(number) : nullptr;
    return point ? &point->m_vPosition : nullptr;
}

}  // namespace

// --- Random nodes

AIDefaultRandomNode::AIDefaultRandomNode(AIServerObjectBase* owner, AIObjectController* controller)
    : AIState(true, kAIStateRandomNode, owner, controller) {}

void AIDefaultRandomNode::Enter() {
    BeginActing(*m_pOwner);
    m_pOwner->ClearPath();
    m_pOwner->m_bMoving = true;
    m_pOwner->m_bDropFlag = true;
}

void AIDefaultRandomNode::Update() {
    ChooseSkill();
    const Skill* const skill = m_pOwner->m_pCurrentSkill;
    // The skills that let it fly on are a closed range of the enumeration. A type inserted between
    // these two would join them.
    m_pOwner->m_bMoving = !skill || (skill->m_nType >= kSkillGrab && skill->m_nType <= kSkillSpinAttackOnehand);
    RestartThinking(*m_pOwner);
}

// More than a query: asking for the next point can start a throw or halt the monster. Where there
// is no point it returns the monster's own position, which means staying in place.
LTVector AIDefaultRandomNode::GetNextNodePosition() {
    AIServerObject& owner = *m_pOwner;
    Skill* const skill = owner.m_pCurrentSkill;
    if (!skill) {
        // A remainder of 0 gives the first point of the drawn range and kDrawnPoints - 1 the last.
        const LTVector* const node = FindRespawnPosition(kFirstDrawnPoint + Rand() % kDrawnPoints);
        return node ? *node : GetEnginePosition(owner);
    }
    if (auto* const grab = dynamic_cast<ServerGrabSkill*>(skill)) {
        const ServerGrabSkill::State state = grab->GetState();
        // Only these two phases of the grab have a way of their own. In kToThrow the request
        // itself begins the throw, so the throw happens when the next point is asked for.
        if (state == ServerGrabSkill::kSweep || state == ServerGrabSkill::kCarry) return grab->NextPoint();
        if (state == ServerGrabSkill::kToThrow) {
            grab->BeginThrow();
            owner.m_bMoving = false;
        }
        return GetEnginePosition(owner);
    }
    if (const auto* const spin = dynamic_cast<const NodeSpinSkill*>(skill)) {
        if (const LTVector* const target = spin->GetTargetPoint()) return *target;
        owner.m_bMoving = false;
    }
    return GetEnginePosition(owner);
}

// --- Patterns

AIDefaultNodePattern::AIDefaultNodePattern(AIServerObjectBase* owner, AIObjectController* controller)
    : AIState(true, kAIStateNodePattern, owner, controller) {}

void AIDefaultNodePattern::Enter() {
    m_pOwner->ClearPath();
    m_pOwner->m_bMoving = false;
    m_pOwner->m_bRemoveCorpseAtOnce = true;
    // All progress is reset, so that entering the state again builds the pattern anew.
    m_vecPoints.clear();
    m_nNextPoint = 0;
    m_fWarmUp = 0;
    m_bBuilt = false;
}

void AIDefaultNodePattern::Update() {
    if (m_bBuilt) return;
    m_fWarmUp += g_pServer->FrameTime(m_pOwner->m_hObject);
    // With frames of 0.25 seconds the second one reaches 0.5 and builds the pattern.
    if (m_fWarmUp < kPatternWarmUp) return;
    // Set before the lookup, so a missing pattern isn't searched for again. The list then stays
    // empty, and IsPatternFinished ends the monster at the next question.
    m_bBuilt = true;
    const std::vector<int>* const pattern = FindBonusRoundPattern(m_pOwner->m_nSpawnNodeId);
    if (!pattern) return;
    // Numbers without a respawn point are left out, and the remaining points close up in their
    // order.
    for (const int number : *pattern)
        if (const LTVector* const point = FindRespawnPosition(number)) m_vecPoints.push_back(*point);
    if (!m_vecPoints.empty()) m_pOwner->FollowPath(GetNextPatternPoint());
}

bool AIDefaultNodePattern::IsPatternFinished() const {
    if (!m_bBuilt) return true;
    // This counts points handed out, not points reached: of three points, the third leaves the
    // index at 3 and the pattern counts as finished. The question therefore belongs after the
    // arrival at a point.
    if (m_nNextPoint < m_vecPoints.size()) return false;
    m_pOwner->Kill(kKilledByLevel, nullptr, kDamageUnscaled, kScriptedHit);
    m_pOwner->m_bRemoveCorpseAtOnce = true;
    return true;
}

LTVector AIDefaultNodePattern::GetNextPatternPoint() {
    // The index moves on with each call, so every call uses up a point; past the end the monster's
    // own position comes back.
    return m_nNextPoint < m_vecPoints.size() ? m_vecPoints[m_nNextPoint++] : GetEnginePosition(*m_pOwner);
}

void BuildBonusRoundPatterns() { g_BonusRoundPatterns.Read(); }
const std::vector<int>* FindBonusRoundPattern(int pattern) { return g_BonusRoundPatterns.Find(pattern); }

// --- The mechanical device

AIBossMoveMechanicaDeviece::AIBossMoveMechanicaDeviece(AIServerObjectBase* owner, AIObjectController* controller)
    : AIState(true, kAIStateMechanicalDevice, owner, controller) {}

void AIBossMoveMechanicaDeviece::Enter() {
    BeginActing(*m_pOwner);
    m_pOwner->ClearPath();
    m_pOwner->m_bMoving = true;
    m_pOwner->m_bDropFlag = true;
    m_pOwner->FollowPath(GetShellMapOffset());
}

void AIBossMoveMechanicaDeviece::Update() {
    constexpr int kLastCalmPhase = 2, kByDamage = 1;
    AIServerObject& owner = *m_pOwner;
    ChooseSkill();
    const auto* const boss = dynamic_cast<const AIServerObjectEx*>(&owner);
    // The chase begins with phase 3 and needs an AIServerObjectEx. Before that, or for another
    // object, this state just chooses skills.
    if (boss && boss->m_nPhase > kLastCalmPhase && boss->IsReadyToChase()) {
        // An invalid target is dropped first, so that the next lines can choose a player in the
        // same Update. A target that is still valid stays, even if somebody else has done more
        // damage since.
        if (IsTargetInvalid()) owner.SetTarget(kAITargetNone, {});
        if (!g_pServer->ObjectOf(owner.m_Target.m_hObject))
            if (const CCharacter* const attacker = owner.PickPlayerInfo(kByDamage))
                owner.SetTarget(kAITargetCharacter, attacker->m_hObject);
        if (!owner.m_bInHoldRange) RepositionToward();
    }
    RestartThinking(owner);
}

/// Toward its target: when it has nowhere to go, or after a while when the target is far away.
void AIBossMoveMechanicaDeviece::RepositionToward() {
    AIServerObject& owner = *m_pOwner;
    LTVector goal;
    if (!g_pServer->GetPosition(owner.m_Target.m_hObject, goal)) return;
    // With the path timer done the distance decides: at a reposition range of 500, a target 600
    // away is followed and one 400 away isn't. While the timer runs, only an empty path calls for
    // a new one.
    const bool isDue = IsDone(owner.m_pTimer[kPathTimer]) ? VectorDistance(GetEnginePosition(owner), goal) >
                                                                static_cast<float>(owner.m_nRepositionRange)
                                                          : owner.GetPathPointCount() == 0;
    if (isDue && ChooseApproach(owner, owner.m_Target, goal)) StartChase(owner, goal);
}
