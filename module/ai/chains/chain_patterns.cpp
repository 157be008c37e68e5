// The boss in front of the first chain: new monsters that come behind it, its phases, and its way back.

#include "ai/animation_names.h"
#include "ai/chains/attributes.h"
#include "ai/chains/chain_steps.h"
#include "ai/chains/chains.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "ai/skills/skill_list.h"
#include "ai/states/controller.h"
#include "character/damage_types.h"
#include "protocol/ai.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <algorithm>
#include <cmath>

namespace {

// Serves twice: as the least distance between recorded points and as that between monsters placed
// on them.
constexpr float kPointDistance = 300;
constexpr int kUnusedPoints = 3;  // at the end of the list
constexpr int kPointsPerMonster = 4;

constexpr std::uint32_t kSkillPause = 7000;  // ms
constexpr float kFirstUpdate = 0.1f;

constexpr int kPauseMonsterType = 143;
constexpr LTVector kPauseMonsterPlace{-20000, -20000, -20000};
constexpr float kLongestStop = 10;  // seconds

void DelaySkills(AIServerObject& head) {
    // Starting the timer again puts off the head's next skill; a head without that timer is left
    // alone.
    if (TimeController* const timer = head.m_pTimer[kSkillTimer]) timer->Start(kSkillPause);
}

void FaceItsWay(AIServerObject& object) {
    const LTVector* const point = object.GetCurrentPathPoint();
    if (!point) return;
    const LTVector direction = Normalized(*point - object.GetPosition());
    // A monster standing exactly on its path point has no direction, so it keeps its old rotation.
    if (direction == LTVector{}) return;
    g_pServer->SetRotation(object.m_hObject, MakeRotationFromForwardUp(direction));
    object.SetFacingVector(direction);
    object.BroadcastAnimation(kAnimAttack, direction);
}

// Writes both copies of the speed, so that they can't differ.
void SetWalkSpeed(AIServerObject& object, float speed) { object.m_fMoveSpeed = object.m_AIData.fMoveSpeed = speed; }

}  // namespace

// --- Patterns

void AIChainGroups::UpdatePatterns() {
    const AIServerObject* const head = m_Manager.GetGroupHead();
    if (!head && m_bPatternPhase) {  // the others go on without it
        m_bPatternPhase = m_bPatternChoose = false;
        m_bPatternComplete = true;
    }
    // New monsters come only while the group is in one piece, so a gap has to close before a
    // pattern starts or goes on.
    if (head && !m_bHeadPhaseChange && !head->m_bRemovedFromMap && GetFirstGroup()->size() == 1) {
        // A pattern starts when the count of its monsters has sunk to the refresh threshold and
        // the last pattern is fully settled.
        if (m_bPatternEnabled && !m_bPatternPhase && !m_bPatternComplete &&
            m_nPatternSpawnCount <= m_nJumaRuleRefreshAI)
            m_bPatternPhase = m_bPatternChoose = true;
        if (m_bPatternPhase && !g_pSShell->m_bEventHold) RunPattern(head->m_nPhaseValue);
    }
    // After the last spawn this is tried at each update until CompactGroups finds no gap. Clearing
    // m_bPatternComplete then makes way for the next pattern.
    if (m_bPatternPhase || !m_bPatternComplete || !CompactGroups()) return;
    m_Manager.ResumeFirstGroupIfFree();
    m_bPatternComplete = false;
}

void AIChainGroups::RunPattern(int phase) {
    if (m_bPatternChoose) {
        m_bPatternChoose = false;
        // With no usable pattern the phase ends at once, and a chain that was standing is sent on
        // so it doesn't wait for nothing.
        if (!ChoosePattern(phase)) {
            m_bPatternPhase = false;
            if (GetFirstGroup()->front().moveState == 0) m_Manager.ResumeFirstGroupIfFree();
            return;
        }
        m_Manager.StopFirstGroup();
        std::ranges::stable_sort(m_vecPatternPoints, {}, &AIPatternPoint::pathDistance);
        // Starts at the farthest usable point: with 40 points recorded, at index 37.
        // PlacePatternMonster works down from there.
        m_nPatternPointIndex = static_cast<int>(m_vecPatternPoints.size()) - kUnusedPoints;
    }
    if (!m_bPatternComplete) {
        // One monster per call. The stop is repeated after it, because placing the newcomer sets
        // it walking.
        SpawnPatternMonster();
        m_Manager.StopFirstGroup();
    }
    if (m_bPatternComplete) m_bPatternPhase = false;
}

bool AIChainGroups::ChoosePattern(int phase) {
    if (m_nJumaRulePatternNum <= 0 || m_nJumaRuleNumPerPattern <= 0) return false;
    const auto rows = static_cast<std::int64_t>(m_Manager.m_vecPatternRows.size());
    // The patterns of a phase lie side by side: with 3 per phase, phase 2 draws from 6 to 8. At 5
    // rows each, pattern 7 then covers the rows 35 to 39. The sums use 64 bits so that large
    // settings don't overflow.
    const std::int64_t pattern = std::int64_t{m_nJumaRulePatternNum} * phase + Rand() % m_nJumaRulePatternNum;
    if (pattern < 0 || pattern >= rows) return false;
    const std::int64_t first = pattern * m_nJumaRuleNumPerPattern;
    m_nPatternNextRow = static_cast<int>(std::min(first, rows));
    m_nPatternEndRow = static_cast<int>(std::min(first + m_nJumaRuleNumPerPattern, rows));
    // A pattern whose rows are all used up counts as not chosen.
    return SkipUsedRows();
}

bool AIChainGroups::SkipUsedRows() {
    const AIControlRows& rows = m_Manager.m_vecPatternRows;
    const int end = std::min(m_nPatternEndRow, static_cast<int>(rows.size()));
    while (m_nPatternNextRow < end && rows[static_cast<std::size_t>(m_nPatternNextRow)]->nCount <= 0)
        ++m_nPatternNextRow;
    return m_nPatternNextRow < end;
}

void AIChainGroups::SpawnPatternMonster() {
    // Nothing is spawned or finished in this state, so the pattern goes on with the same row
    // later.
    if (g_pRoundMgr && g_pRoundMgr->m_bGameStateRunning) return;
    if (SkipUsedRows()) {
        const AICreateRecordPtr row = m_Manager.m_vecPatternRows[static_cast<std::size_t>(m_nPatternNextRow++)];
        if (AIServerObject* const object = m_Manager.CreateAIObject(row, kComesAtOnce, {}, false)) {
            ++row->nCount;  // a pattern comes again and again
            ++m_nPatternSpawnCount;
            PlacePatternMonster(*object);
        } else {
            PrintLog(PrintLevel::Error, "CreateAIObject Control Type Failed: host table 25, control row %d is left out",
                     row->nControlKey);
            // With a count of 0 SkipUsedRows passes over the row, so a failing one isn't tried
            // again and again.
            row->nCount = 0;
        }
    }
    // More rows are left for later calls. Otherwise the pattern ends in the same call that made
    // its last monster.
    if (SkipUsedRows()) return;
    m_vecPatternPoints.clear();
    m_nPatternPointIndex = 0;
    m_bPatternComplete = true;
}

void AIChainGroups::PlacePatternMonster(AIServerObject& object) {
    const int last = static_cast<int>(m_vecPatternPoints.size()) - kUnusedPoints;
    // With the points used up or too few, the monster stays where it was created.
    if (m_nPatternPointIndex >= 1 && m_nPatternPointIndex <= last) {
        const AIPatternPoint& place = m_vecPatternPoints[static_cast<std::size_t>(m_nPatternPointIndex)];
        // Looks for the next place at least 300 nearer the start. With points at 0, 250, 500 and
        // 900 and the index at 3, the monster goes to 900 and the index to 2; the next goes to
        // 500, skips 250 and leaves index 0. If no such point is found, the monster isn't moved.
        for (int i = m_nPatternPointIndex - 1; i >= 0; --i) {
            if (m_vecPatternPoints[static_cast<std::size_t>(i)].pathDistance > place.pathDistance - kPointDistance)
                continue;
            g_pServer->SetPosition(object.m_hObject, place.position);
            // Has to change together with the position, since it tells how far along the line the
            // monster is.
            object.m_dLineProgress = place.pathDistance;
            m_nPatternPointIndex = i;
            break;
        }
    }
    Stop(object);
    object.m_bAnnounced = false;
    Resume(m_Manager, object);
    FaceItsWay(object);
    object.m_nLineIndex = 1;
    object.m_nLineDirSent = object.m_nLineDir;
    // Takes the speed the head has now, so the newcomer keeps pace with it.
    if (const AIServerObject* const head = m_Manager.GetGroupHead()) SetWalkSpeed(object, head->m_fMoveSpeed);
}

/// The monsters of a pattern close up before the chain goes on.
bool AIChainGroups::CompactGroups() {
    bool isCompact = true;
    for (auto group = m_mapGroups.begin(); group != m_mapGroups.end();) {
        const int key = group->first;
        // Groups split into several chains are left to the gap checks.
        if (group->second.size() == 1) {
            for (std::size_t i = 1;; ++i) {
                // Fetched anew for each link, because resuming a monster may change the chain.
                const AIChain* const chain = FindChain(key, 0);
                if (!chain || i >= chain->links.size()) break;
                AIServerObject& ahead = *chain->links[i - 1].object;
                AIServerObject& behind = *chain->links[i].object;
                // Whoever is too far behind the one ahead walks, the others stand, so the gaps
                // close while the first monster waits.
                if (GetGap(ahead, behind) > GetSpacing(ahead)) {
                    isCompact = false;
                    Resume(m_Manager, behind);
                } else {
                    Stop(behind);
                }
            }
            if (AIChain* const chain = FindChain(key, 0)) {
                // The flag covers all groups seen so far, so a gap in an earlier one also keeps
                // this chain waiting.
                chain->moveState = isCompact ? 1 : 0;
                chain->hold = 0;
            }
        }
        group = m_mapGroups.upper_bound(key);
    }
    return isCompact;
}

void AIServerObjectManager::RecordPatternPoint(const LTVector& position, AIServerObject* object, bool force) {
    std::vector<AIPatternPoint>& points = m_pChains->m_vecPatternPoints;
    if (!object) return;
    // The first two points are taken at any distance; later ones need 300 from the last one,
    // unless forced.
    if (!force && points.size() >= 2 && VectorDistance(position, points.back().position) < kPointDistance) return;
    points.push_back({position, static_cast<float>(object->m_dLineProgress)});
    const std::int64_t most = std::int64_t{kPointsPerMonster} * m_pChains->m_nJumaRuleNumPerPattern;
    // The oldest point makes room: with 10 monsters per pattern, 40 points are kept.
    if (static_cast<std::int64_t>(points.size()) > most) points.erase(points.begin());
}

// --- The head's phases

void AIServerObjectManager::OnHeadPhaseChange() {
    const AIServerObject* const head = GetGroupHead();
    if (!head || head->m_nPrevPhaseValue == head->m_nPhaseValue) return;
    // Keeps UpdatePatterns from spawning until the head has been restarted.
    m_pChains->m_bHeadPhaseChange = true;
    m_pChains->CallHeadBack();

    const int key = head->m_nSpawnNodeId;
    // The first group dies here and monsters outside chains in the next loop. Those with m_bBossHP
    // are spared in both.
    for (const int index : m_pChains->GetMembersOfFirstGroup())
        if (AIServerObject* const object = m_pChains->FindLinked(key, index); object && !object->m_bBossHP)
            Slay(*object, kDamageChain);
    for (const int index : GetAIIndices()) {
        AIServerObjectBase* const object = GetAIObject(index);
        if (object && !object->m_bBossHP && object->m_eBehaviorState != kAIStateOneWayInChain)
            Slay(*object, kDamageChain);
    }
}

void AIChainGroups::CallHeadBack() {
    constexpr float kNextFrame = 0.001f;
    // A timer of 0 means that no restart is due, so a configured time of 0 is raised to the
    // smallest wait.
    m_fHeadRestartTimer = std::max(m_fJumaRuleStartPatternTime, kNextFrame);
}

bool AIChainGroups::IsHeadForgotten() const {
    const AIServerObject* const head = m_Manager.GetGroupHead();
    // Catches a head that is off the map with no restart pending, no pause, and no living monster
    // in the kAIStateLineMoveInvY state.
    return head && head->m_bRemovedFromMap && !m_bGroupPause && m_fHeadRestartTimer <= 0 &&
           std::ranges::none_of(m_Manager.m_mapAIObjects, [](const auto& entry) {
               return entry.second->m_eBehaviorState == kAIStateLineMoveInvY && entry.second->m_bAlive;
           });
}

void AIChainGroups::UpdateHeadRestart(float seconds) {
    if (IsHeadForgotten()) CallHeadBack();
    if (m_fHeadRestartTimer > 0) {
        m_fHeadRestartTimer -= seconds;
        if (m_fHeadRestartTimer > 0) return;
        RestartHead();
        m_fHeadPaceTimer = m_fHeadRestartTimer = 0;
        // The restarted head begins a pattern at once, without waiting for the threshold in
        // UpdatePatterns.
        m_bPatternPhase = m_bPatternChoose = true;
        m_bHeadPaced = false;
        m_vecPatternPoints.clear();
        // Must be read before the flag is cleared: a restart after a phase change skips the later
        // resume below.
        if (!m_bHeadPhaseChange) m_bAfterRestart = true;
        m_bHeadPhaseChange = false;
    } else if (m_bAfterRestart && m_nPatternSpawnCount > 1) {
        m_Manager.ResumeFirstGroupIfFree();
        m_bAfterRestart = m_bSpecialSpawned = false;
    }
}

void AIChainGroups::RestartHead() {
    AIServerObject* const head = m_Manager.GetGroupHead();
    if (!head) return;
    m_nPatternSpawnCount = 1;
    ShowAIObject(head->m_hObject, true);
    g_pServer->SetActive(head->m_hObject, true);
    g_pServer->SetNextUpdate(head->m_hObject, kFirstUpdate);
    head->m_dLineProgress = 0;
    head->m_bRemovedFromMap = false;
    Stop(*head);
    if (head->m_pCreateInfo) TakePhaseValues(*head, *head->m_pCreateInfo);

    const AIRespawnPointData* const start =
        g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(head->m_nSpawnNodeId) : nullptr;
    // Without a respawn point the head is put at the origin.
    const LTVector place = start ? start->m_vPosition : LTVector{};
    g_pServer->SetPosition(head->m_hObject, place);
    Resume(m_Manager, *head);
    // The message for disappearing also serves to show the head again, by m_bShown.
    SendToClient(Pack(MSG_SC_AIOBJECT_DISAPPEAR, GAMEPROTO_SC_AI_DISAPPEAR{.m_hObject = head->m_hObject,
                                                                           .m_vPosition = place,
                                                                           .m_nAIIndex = head->GetAIIndex(),
                                                                           .m_bShown = true}),
                 {});
    head->m_bAnnounced = false;
    DelaySkills(*head);
}

// --- The pause after one of them has reached the end

void AIChainGroups::UpdatePause(float seconds) {
    if (GetRoomInfo()->nAILevel != kBossLevel) return;
    m_fGroupPauseTimer += seconds;
    // With the head alone and no special monster yet, one is called in and the pause ends at once.
    if (!m_bSpecialSpawned && m_nPatternSpawnCount <= 1) {
        SpawnPauseMonster();
        m_fGroupPauseTimer = 0;
        m_bGroupPause = false;
    } else if (m_fGroupPauseTimer <= kLongestStop) {
        m_Manager.StopFirstGroup();
    } else if (m_nPatternSpawnCount > 1) {
        m_fGroupPauseTimer = 0;
        KillWalkers();
    }
}

void AIChainGroups::SpawnPauseMonster() {
    const AICreateRecordPtr row = m_Manager.FindEventRow(kPauseMonsterType);
    if (!row) return;
    if (const AIServerObject* const object = m_Manager.CreateAIObject(row)) {
        // Far away from the origin, out of the way of the others.
        g_pServer->SetPosition(object->m_hObject, kPauseMonsterPlace);
        g_pServer->SetNextUpdate(object->m_hObject, kFirstUpdate);
        // Set only on success, so a failed creation can be tried again in a later pause.
        m_bSpecialSpawned = true;
    }
    if (AIServerObject* const head = m_Manager.GetGroupHead()) DelaySkills(*head);
}

// --- Speed at the start

void AIChainGroups::UpdateEntryBoost(float seconds) {
    if (!m_bEntryBoostActive) return;
    m_fEntryBoostTimer += seconds;
    // Rounding adds half a second: a boost of 10 seconds ends when the timer reaches 10.5.
    if (std::lround(m_fEntryBoostTimer) <= m_nEntryBoostSeconds) return;
    for (auto& [key, chains] : m_mapGroups)
        for (const AIChain& chain : chains)
            for (const AIChainLink& link : chain.links) SetWalkSpeed(*link.object, link.object->m_fBaseMoveSpeed);
    m_fEntryBoostTimer = 0;
    m_nEntryBoostSeconds = 0;
    m_bEntryBoostActive = false;
    // Monsters of the last runs that were marked as slowed get their base speed back too, even if
    // they no longer belong to a group.
    for (const auto& [run, members] : m_mapAttributeRuns)
        for (const int index : members) {
            auto* const object = AsMonster(m_Manager.GetAIObject(index));
            if (object && object->m_nRuleKey == kAttributeBackStep && object->m_bSlowedByRun)
                SetWalkSpeed(*object, object->m_fBaseMoveSpeed);
        }
}

// --- What all of them do

void AIServerObjectManager::CommandGroupSkill(int skillType) {
    if (m_pChains->m_mapGroups.empty()) return;
    const int key = m_pChains->m_mapGroups.begin()->first;
    for (const int index : m_pChains->GetMembersOfFirstGroup()) {
        // Looked up by index for each one, as a skill used before may have taken others out of the
        // group. Members without this skill are passed over.
        AIServerObject* const object = m_pChains->FindLinked(key, index);
        if (!object || !object->m_pSkillList) continue;
        if (Skill* const skill = object->m_pSkillList->GetSkill(static_cast<std::uint32_t>(skillType)))
            object->UseSkill(skill);
    }
}
