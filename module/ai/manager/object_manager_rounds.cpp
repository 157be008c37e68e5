// Which monsters come when: by the round's clock, or because an event, a player or a trigger calls them.

#include "ai/chains/chain_steps.h"
#include "ai/chains/chains.h"
#include "ai/level/burrow_site.h"
#include "ai/manager/control_rows.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "player/player_obj.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"
#include "shell/utils.h"
#include "world/effect_point.h"

#include <algorithm>

namespace {

// Compared with m_nLiveAICount once at the start of a burrow call: at 30 or more, the burrow makes
// nothing. Event and trigger calls don't look at it.
constexpr int kMaxCalledMonsters = 30;

// What a row's first monster waits for.
enum TimeMode { kByRoundTime = 0, kByDeaths = 1, kWithoutWait = 2, kAfterChainGroup = 4 };

// Rows of these types go to lists of their own in LoadControlSet; a row of any other type belongs
// to the round it names.
enum ControlType { kByEvent = 2, kByBurrow = 3, kByTrigger = 6, kPattern = 7, kType8 = 8 };

// The fraction is cut off, so 59.9 counts as second 59. Without a round manager the clock stands
// at 0.
int GetRoundSeconds() { return g_pRoundMgr ? TruncateToInt32(g_pRoundMgr->m_fRoundPlayTime) : 0; }
int GetDeaths() { return g_pRoundMgr ? g_pRoundMgr->m_TeamTable.GetRoundDeaths(kPlayerTeam) : 0; }

bool WalksInChain(const AICreateRecordPtr& row) { return ::WalksInChain(row->eStartState); }

/// Whether the next one of this row comes now. Once a row waits for a chain group, so do those behind it.
bool IsDue(const AICreateRecord& row, const AIChainGroups& chains, bool& isGroupBusy) {
    const int now = GetRoundSeconds();
    // After the first monster the time mode no longer matters. The next one waits for the death of
    // the last and then for the interval: died at 40, interval 5, due from second 45.
    if (!row.bFirstSpawn) return row.bHasDied && static_cast<float>(now) >= row.fDeathTime + row.fRespawnInterval;
    switch (row.nTimeMode) {
        case kByRoundTime: return now >= row.nTimeValue;
        case kByDeaths: return GetDeaths() >= row.nTimeValue;
        case kAfterChainGroup:
            // The flag belongs to the caller and lasts for one pass over the rows. Once set, later
            // rows of this mode wait too, even one whose key is -1 and which names no group
            // itself.
            isGroupBusy = isGroupBusy || (row.nWaitGroupKey != -1 && chains.HasChains(row.nWaitGroupKey));
            return !isGroupBusy;
        default: return true;
    }
}

/// A row may say "never" with the highest number.
void CountFromNow(AICreateRecord& row) {
    // Rows state their times relative to the start of their round, while IsDue compares with
    // running totals. A row of 10 seconds in a round that starts at second 95 becomes 105.
    switch (row.nTimeMode) {
        case kByRoundTime:
        case kAfterChainGroup: row.nTimeValue = CappedSum(row.nTimeValue, GetRoundSeconds()); break;
        case kByDeaths: row.nTimeValue = CappedSum(row.nTimeValue, GetDeaths()); break;
        case kWithoutWait: row.nTimeValue = 0; break;
        default: break;
    }
}

void NoticeNewMonsters() { g_pServer->SetServerState(ServerState::Other, 0); }

void ShowScores() {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (CCharacter* const character = g_pCharacterMgr->GetCharacter(slot); character && GetPresentUser(slot))
            character->SendScoreBoardOnce();
}

/// A row whose monster can't be made is named once, and nobody waits for it any more.
void Drop(AICreateRecord& row, const char* where) {
    PrintLog(PrintLevel::Error, "%s: host table 25, control row %d is left out", where, row.nControlKey);
    // Each loop over the rows skips a count of zero, so the failure isn't tried and logged again
    // on the next update.
    row.nCount = 0;
}

AIServerObject* Call(AIServerObjectManager& manager, AICreateRecordPtr row, int mode, HOBJECT target, bool defer,
                     const char* where) {
    // The row is taken by value, which keeps the record alive even if its list changes while the
    // level reacts to the arrival.
    AIServerObject* const monster = manager.CreateAIObject(row, mode, target, defer);
    if (!monster) {
        Drop(*row, where);
        return nullptr;
    }
    // Cleared only after success; from here on IsDue goes by death and interval.
    row->bFirstSpawn = false;
    PrintLog(PrintLevel::Debug, "Respawn %d Control Type \n", row->nControlKey);
    return monster;
}

void SetKillTimer(AIServerObjectManager& manager, bool hasOne) {
    const HostRow level = hasOne ? FindCurrentAILevel(manager) : HostRow{};
    // The whole timer is replaced, so anything else in it goes back to its default.
    manager.m_pWork->m_KillTimer = {.duration = level.Real("kill_timer"),
                                    .threshold = level.Int("kill_timer_threshold")};
}

/// Chains stand in the rows of their round. Who hasn't set off by now would wait for ever.
void StartChains(AIServerObjectManager& manager) {
    for (const int index : manager.m_pChains->GetWaiting())
        if (AIServerObjectBase* const object = manager.GetAIObject(index)) manager.DeleteAIObject(*object);
    // Indices are collected, not pointers, since the links vanish with the groups and a step may
    // end a walker. Each one is looked up again before use.
    std::vector<int> walkers;
    for (const auto& [point, chains] : manager.m_pChains->m_mapGroups)
        for (const AIChain& chain : chains)
            for (const AIChainLink& link : chain.links) walkers.push_back(link.object->GetAIIndex());
    // The groups must be gone before the walkers are resumed, so that none of them still belongs
    // to a chain.
    manager.m_pChains->ClearGroups();
    // Whoever stood or was being pulled back walks on: no chain will send him forward any more. A step may end him.
    for (const int index : walkers)
        if (AIServerObject* const walker = AsMonster(manager.GetAIObject(index))) {
            Resume(manager, *walker);
            EndMoveSound(*walker);
        }
    // Counts the rows of the round now in force, so m_nRound and the row lists must be set before
    // this is called.
    manager.m_pChains->m_nRoundChainRowCount =
        static_cast<int>(std::ranges::count_if(manager.GetRoundRows(manager.m_nRound), WalksInChain));
    manager.m_pChains->m_nCurrentWave = -1;
}

}  // namespace

HostRow FindCurrentAILevel(const AIServerObjectManager& manager) {
    // Without the table the row is empty; callers test it or read their values from it as it is.
    const HostTable* const levels = g_pServer->GetHostTable(kAILevelTable);
    return levels ? levels->FindRowByKey3(GetCurrentMapIndex(), manager.m_nStageKey, manager.m_nRound) : HostRow{};
}

// --- Rounds

AIControlRows& AIServerObjectManager::GetRoundRows(int round) {
    // This list is shared by all unknown rounds, so nobody may add to it; LoadControlSet checks
    // the range before it adds a row.
    static AIControlRows s_None;
    // Rounds count from 1. Round 0 or a negative one wraps to a huge unsigned number, fails the
    // size check below and gets the empty list.
    const std::size_t place = static_cast<std::size_t>(round) - 1;
    return place < m_vecRoundControlRows.size() ? m_vecRoundControlRows[place] : s_None;
}

void AIServerObjectManager::LoadControlSet(int stageKey) {
    // The lists are emptied but not removed, because their number decides which rounds
    // LoadControlSet accepts.
    for (AIControlRows& rows : m_vecRoundControlRows) rows.clear();
    struct {
        int type;
        AIControlRows& rows;
    } const lists[] = {{kByEvent, m_vecEventControlRows},
                       {kByBurrow, m_vecBurrowControlRows},
                       {kByTrigger, m_vecTriggerControlRows},
                       {kPattern, m_vecPatternRows},
                       {kType8, m_vecControlRowsType8}};
    for (const auto& list : lists) list.rows.clear();
    m_pChains->LoadRules();

    for (const AICreateRecordPtr& row : ReadAIControlRows(GetCurrentMapIndex(), stageKey)) {
        // The type is looked at before the round, so an event or burrow row is kept whatever round
        // it names. Other rows need a round within the lists: with five lists, a row for round 6
        // is left out.
        const auto* const list =
            std::ranges::find_if(lists, [&](const auto& l) { return l.type == row->nControlType; });
        if (list != std::end(lists))
            list->rows.push_back(row);
        else if (row->nRound >= 1 && row->nRound <= static_cast<int>(m_vecRoundControlRows.size()))
            GetRoundRows(row->nRound).push_back(row);
    }
}

void AIServerObjectManager::StartRound(int stage) {
    // Each index is looked up again, since one deletion may take others along. The deferred
    // objects are not in this map and follow below.
    for (const int index : GetAIIndices())
        if (AIServerObjectBase* const object = GetAIObject(index)) DeleteAIObject(*object);
    while (!m_listDeferredAdd.empty()) DeleteAIObject(*m_listDeferredAdd.front());
    m_nStageKey = stage;
    m_nRound = 1;
    m_vecPatrolRoutes.clear();
    // Stage and round are set before this, and the rows are loaded before the chains start,
    // because StartChains counts the rows of round 1.
    LoadControlSet(stage);
    StartChains(*this);
    SetKillTimer(*this, GetGameType() == kGameTypeAI);
}

void AIServerObjectManager::SetRound(int round) {
    // Setting the same round again must do nothing, or the times of its rows would be moved on
    // twice.
    if (round == m_nRound) return;
    m_nRound = round;
    // Only the round's own rows are shifted. Trigger rows use nTimeValue as a key and lie in
    // another list, so they keep it.
    for (const AICreateRecordPtr& row : GetRoundRows(round)) CountFromNow(*row);
    SetKillTimer(*this, IsAIGameType(GetGameType()));
    StartChains(*this);
    m_pWork->m_vecEventSpawns.clear();
}

void AIServerObjectManager::ResetSpawnCounters() { m_nBurrowSpawnCount = m_nLiveAICount = 0; }

void AIServerObjectManager::UpdateControlRespawn() {
    if (g_pRoundMgr && g_pRoundMgr->m_bHostExitReqSent) return;
    AIControlRows& rows = GetRoundRows(m_nRound);
    bool isGroupBusy = false, hasNew = false;
    // Goes by index and reads the size anew each time, because an arrival may make the level act
    // while this loop runs.
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const AICreateRecordPtr& row = rows[i];
        if (row->nCount <= 0) continue;
        // During an event hold, such a row ends the whole pass, so the rows behind it wait as
        // well.
        if (row->eStartState == kAIStateOneWayInChain && g_pSShell->m_bEventHold) return;
        // A row gives at most one monster in a pass. With a count of 3, the second comes after the
        // first has died and the interval is over.
        if (!IsDue(*row, *m_pChains, isGroupBusy)) continue;
        const AIServerObject* const monster =
            Call(*this, row, kComesAtOnce, {}, false, "CreateAIObject Control Type Failed");
        if (!monster) continue;
        hasNew = true;
        ++m_nLiveAICount;
        // Only arrivals in the one-way chain state add to the pattern count and switch the pattern
        // on.
        if (monster->m_eBehaviorState != kAIStateOneWayInChain) continue;
        ++m_pChains->m_nPatternSpawnCount;
        m_pChains->m_bPatternEnabled = true;
    }
    if (hasNew) NoticeNewMonsters();
}

// --- Calls. A monster's arrival is an event for the level, which may call more.

void AIServerObjectManager::OnEventStartAIControl(int eventKey, bool defer) {
    bool hasNew = false;
    // The loop runs over a copy, so a change of the list during a call can't break it. The copied
    // pointers share the records, so a count used up meanwhile is still seen.
    for (const AICreateRecordPtr& row : AIControlRows(m_vecEventControlRows)) {
        // The round isn't compared here, unlike for burrows and triggers: an event key works in
        // whichever round it is called.
        if (row->nControlKey != eventKey || row->nCount <= 0) continue;
        // A burrow key of -1 means the monster is queued at once; with any other key it gets a
        // random delay first.
        const int mode = row->nBurrowKey != -1 ? kComesWithinASecond : kComesAtOnce;
        if (!Call(*this, row, mode, {}, defer, "OnEventStartAIControl Control Type Failed")) continue;
        hasNew = true;
        // Deferred monsters are not in play yet, so they don't count as live.
        if (!defer) ++m_nLiveAICount;
    }
    if (hasNew) NoticeNewMonsters();
}

void AIServerObjectManager::OnBurrowStartAIControl(int burrowKey, const AIBurrowSite& site, CPlayerObj* player) {
    const HostRow level = FindCurrentAILevel(*this);
    // A roll at or above the chance makes nothing: with burrow_chance 30, a roll of 29 passes and
    // 30 does not.
    if (!level || GetRandomUpTo(100) >= level.Int("burrow_chance")) return;
    if (!g_pRoundMgr || m_nBurrowSpawnCount >= g_pRoundMgr->m_nBurrowLimit || m_nLiveAICount >= kMaxCalledMonsters)
        return;
    bool hasRow = false, hasNew = false, isLastMade = false;
    for (const AICreateRecordPtr& row : AIControlRows(m_vecBurrowControlRows)) {
        if (row->nRound != m_nRound || row->nBurrowKey != burrowKey || row->nCount <= 0) continue;
        hasRow = true;
        // The type of the site serves as the respawn mode. The result is overwritten by each
        // matching row, so the effect below depends on the last of them.
        isLastMade = Call(*this, row, site.GetType(), player ? player->m_hObject : HOBJECT{}, false,
                          "OnBurrowStartAIControl Control Type Failed") != nullptr;
        if (!isLastMade) continue;
        hasNew = true;
        ++m_nBurrowSpawnCount;
        ++m_nLiveAICount;
    }
    if (isLastMade && g_pBurrowEffectMap) SendBurrowStartEffect(true, false, burrowKey, 0);
    // The scores go out when a row matched, even if its monster couldn't be made.
    if (hasRow) ShowScores();
    if (hasNew) NoticeNewMonsters();
}

void AIServerObjectManager::OnTriggerStartAIControl(int triggerKey) {
    bool hasRow = false, hasNew = false;
    for (const AICreateRecordPtr& row : AIControlRows(m_vecTriggerControlRows)) {
        // For these rows nTimeValue holds the trigger's key, not a time.
        if (row->nRound != m_nRound || row->nTimeValue != triggerKey || row->nCount <= 0) continue;
        hasRow = true;
        if (Call(*this, row, kComesAtOnce, {}, false, "OnBurrowStartAIControl Control Type Failed")) hasNew = true;
    }
    if (hasRow) ShowScores();
    if (hasNew) NoticeNewMonsters();
}

// --- Questions about rows

AICreateRecordPtr AIServerObjectManager::FindRoundRow(int round, int objectTypeId) {
    const AIControlRows& rows = GetRoundRows(round);
    // The first match wins, and the count is not looked at, so a row that is used up can be found
    // too.
    const auto row = std::ranges::find(rows, objectTypeId, &AICreateRecord::nObjectTypeId);
    return row != rows.end() ? *row : nullptr;
}

AICreateRecordPtr AIServerObjectManager::FindEventRow(int objectTypeId) {
    for (const AICreateRecordPtr& row : m_vecEventControlRows)
        if (row->nObjectTypeId == objectTypeId && row->nRound == m_nRound) return row;
    return nullptr;
}

int AIServerObjectManager::SumRoundRowCounts(int round, int objectTypeId) {
    int sum = 0;
    for (const AICreateRecordPtr& row : GetRoundRows(round))
        if (row->nObjectTypeId == objectTypeId) sum += row->nCount;
    return sum;
}
