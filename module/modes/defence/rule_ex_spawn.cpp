// Which monsters come in a round, list by list.
#include "ai/skills/parked_monsters.h"
#include "modes/defence/object_manager.h"
#include "modes/defence/rule_ex.h"
#include "modes/defence/server_object.h"
#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"

#include <algorithm>
#include <iterator>

namespace {

// An entry drops out when its count is used up or when SpawnMonster has failed for it once.
bool CanCome(const RespawnAIData& entry) { return entry.m_bAvailable && entry.m_AICount > 0; }

}  // namespace

// --- What the scripts say

void CGameRuleAI2ModeEx::ReadMaxRound() {
    ReadScriptValues({{m_Traits.maxRound + (GetRoomInfo()->nDifficulty == 0 ? "_EASY" : "_NOMAL"), &m_nMaxRound}});
}

/// Goals come last. They count all kills that the rows ask for, also of monsters that others bring.
void CGameRuleAI2ModeEx::ReadRespawnTables() {
    m_SpawnRows.clear();
    CallScriptFunction(m_Traits.scriptName + "_SetRespawnData", m_SpawnRows);
    std::erase_if(m_SpawnRows, [this](const RespawnData& row) {
        // Both numbers become indices later, the round less one into m_RoundGoals and the priority
        // into m_SpawnLists. Rows outside the range must go before either is used.
        if (row.m_Round >= 1 && row.m_RespawnPrioirty >= 0 && row.m_RespawnPrioirty < kPriorities) return false;
        PrintLog(PrintLevel::Error, "%s: nobody comes for a row of round %d and priority %d", m_strMapName, row.m_Round,
                 row.m_RespawnPrioirty);
        return true;
    });
    m_TeamIndices = {};
    CallScriptFunction(m_Traits.scriptName + "_SetTeamIndex", m_TeamIndices);
    // The clamp comes before the cast, since a negative number would turn into a huge size.
    m_RoundGoals.assign(static_cast<std::size_t>(std::clamp(m_nMaxRound, 0, 1000)), 0);
    for (const RespawnData& row : m_SpawnRows)
        if (row.m_Round <= static_cast<int>(m_RoundGoals.size())) {
            int& goal = m_RoundGoals[static_cast<std::size_t>(row.m_Round - 1)];
            // A negative total counts as none, so rows of 30, -5 and 20 give a goal of 50. Rows
            // beyond the last round add to no goal.
            goal = CappedSum(goal, std::max(row.m_TotalAICount, 0));
        }
    ReadBonusTuning();
    BuildSpawnLists(GetRound());
    m_nProgress = 0;
    m_nGoal = GetRoundGoal(GetRound());
    SendClearMonsterCount({});
}

// The lists hold copies of the rows. Spawning and deaths count down in the copies, while
// m_SpawnRows keeps the script's numbers for ForEachMonsterOf and for a rebuild. The index i goes
// along as the row's number, by which OnRespawnedMonsterGone finds it again.
void CGameRuleAI2ModeEx::BuildSpawnLists(int round) {
    m_nSpawnCursor = 0;
    m_SpawnLists = {};
    for (std::size_t i = 0; i < m_SpawnRows.size(); ++i)
        if (const RespawnData& row = m_SpawnRows[i]; row.m_Round == round)
            m_SpawnLists[static_cast<std::size_t>(row.m_RespawnPrioirty)].push_back({row, static_cast<int>(i)});
}

void CGameRuleAI2ModeEx::RoundEvent() {
    CGameRuleAI2Mode::RoundEvent();
    BuildSpawnLists(GetRound());
}

// The slot comes from the map's own table of kinds. A kind that isn't in it gives -1, which
// SendRoundStart counts in the last slot.
int CGameRuleAI2ModeEx::GetRoundStartKindIndex(const std::string& kind) const {
    const auto found = std::ranges::find(m_Traits.kinds, kind, &AI2MapKind::name);
    return found == m_Traits.kinds.end() ? -1 : found->counter;
}

void CGameRuleAI2ModeEx::ForEachMonsterOf(int round, const KindStep& step) const {
    for (const RespawnData& row : m_SpawnRows)
        if (row.m_Round == round)
            for (const RespawnAIData& entry : row.m_AIList) step(entry.m_AIName, std::clamp(entry.m_AICount, 0, 10000));
}

// --- Who is due

bool CGameRuleAI2ModeEx::IsRowDone(const RespawnData& row) const {
    // The second half ends rows whose total can't be reached. With a total of 5 but only 3
    // monsters in the list, the total stands at 2 when all three are dead; nobody lives and nobody
    // can come, so the row is done and doesn't hold up the round.
    return row.m_TotalAICount <= 0 || (row.m_nAlive == 0 && std::ranges::none_of(row.m_AIList, CanCome));
}

// A row whose last monsters are still alive also counts here, and so do the lists that the cursor
// hasn't reached.
bool CGameRuleAI2ModeEx::CanMoreCome() const {
    return std::ranges::any_of(m_SpawnLists, [this](const auto& list) {
        return std::ranges::any_of(list, [this](const AI2SpawnRow& row) { return !IsRowDone(row); });
    });
}

// The lists go one after the other by priority, while the rows within one list run side by side.
// When a list is empty the cursor moves on, but the next list gets its first update with the next
// call.
void CGameRuleAI2ModeEx::UpdateRespawnRows(float seconds) {
    if (m_nSpawnCursor >= kPriorities) return;
    std::vector<AI2SpawnRow>& list = m_SpawnLists[static_cast<std::size_t>(m_nSpawnCursor)];
    if (GetMonsters()->m_mapAIObjects.empty())  // somebody may have gone without dying
        for (AI2SpawnRow& row : list) row.m_nAlive = 0;
    std::erase_if(list, [this](const AI2SpawnRow& row) { return IsRowDone(row); });
    if (list.empty()) ++m_nSpawnCursor;
    for (AI2SpawnRow& row : list) UpdateRow(row, seconds);
}

/// One monster at a time. A kind that can't be made isn't tried again.
void CGameRuleAI2ModeEx::UpdateRow(AI2SpawnRow& row, float seconds) {
    if (row.m_fStartElapsed < row.m_fStartTime) {
        row.m_fStartElapsed += seconds;
        return;
    }
    // A cap of 0 means no limit. While the cap is reached the respawn time below stands still, so
    // a freed place still has to wait out the rest of it.
    if (row.m_RespawnMaxCount != 0 && row.m_nAlive >= row.m_RespawnMaxCount) return;
    if (row.m_fRespawnElapsed < row.m_fRespawnTime) {
        row.m_fRespawnElapsed += seconds;
        return;
    }
    const int index = PickRespawnEntry(row);
    if (index < 0) return;
    RespawnAIData& entry = row.m_AIList[static_cast<std::size_t>(index)];
    if (!SpawnMonster(row, entry.m_AIName)) {
        // The respawn time isn't reset here, so the next update can try another kind of the row at
        // once.
        entry.m_bAvailable = false;
        return;
    }
    // Only m_nAlive rises. The total goes down when the monster is gone, in
    // OnRespawnedMonsterGone.
    ++row.m_nAlive;
    row.m_fRespawnElapsed = 0;
    if (--entry.m_AICount <= 0) entry.m_bAvailable = false;
}

/// A drawn one that is used up gives way to the first that isn't.
int CGameRuleAI2ModeEx::PickRespawnEntry(const RespawnData& row) const {
    const auto first = std::ranges::find_if(row.m_AIList, CanCome);
    if (first == row.m_AIList.end()) return -1;
    const int count = static_cast<int>(row.m_AIList.size());
    // The draw covers used-up entries too, which shifts their share to the first one left. With A
    // used up and B and C left, draws 0 and 1 give B and 2 gives C.
    const int drawn = count < 2 ? 0 : GetRandomInt(0, count - 1);
    return CanCome(row.m_AIList[static_cast<std::size_t>(drawn)])
               ? drawn
               : static_cast<int>(std::distance(row.m_AIList.begin(), first));
}

int CGameRuleAI2ModeEx::GetTeamIndex(const std::string& kind) const {
    const auto team = m_TeamIndices.m_Teams.find(kind);
    return team == m_TeamIndices.m_Teams.end() ? 0 : team->second;
}

bool CGameRuleAI2ModeEx::SpawnMonster(const AI2SpawnRow& row, const std::string& kind) {
    if (!m_Kinds.contains(kind)) {
        // The insert succeeds once for a kind, so the log names it once however often it is asked
        // for.
        if (m_Unknown.insert(kind).second) PrintLog(PrintLevel::Error, "%s has no monster \"%s\"", m_strMapName, kind);
        return false;
    }
    AI2ServerObject* const monster = SpawnFromRow(kind, GetTeamIndex(kind));
    if (!monster) return false;
    // This number ties the monster to its row. Without it the row wouldn't learn that the monster
    // is gone and couldn't finish.
    monster->m_nRespawnRow = row.m_nNumber;
    if (monster->m_bBoss) m_nBossSpawn = g_pServer->Milliseconds();
    return true;
}

/// Also one that doesn't count as a kill.
void CGameRuleAI2ModeEx::OnRespawnedMonsterGone(const AI2ServerObject& monster) {
    if (monster.m_nRespawnRow < 0) return;
    for (std::vector<AI2SpawnRow>& list : m_SpawnLists)
        for (AI2SpawnRow& row : list)
            if (row.m_nNumber == monster.m_nRespawnRow) {
                row.m_TotalAICount = std::max(row.m_TotalAICount - 1, 0);
                // UpdateRespawnRows may already have set the count to 0, hence the floor.
                row.m_nAlive = std::max(row.m_nAlive - 1, 0);
            }
}

// --- Who waits outside the level

AI2ServerObject* CGameRuleAI2ModeEx::CreateParkedMonster(const std::string& kind, const LTVector& direction) {
    constexpr LTVector kOutside{-20000, -20000, -20000};
    AI2ServerObject* const monster = PrepareMonster(kind, false);
    if (!monster) return nullptr;
    // Dropping the height keeps the monster upright. A direction straight up or down leaves a zero
    // vector, which has no length to normalize by, so it gets the default rotation.
    const LTVector level{direction.x, 0, direction.z};
    monster->OnSpawn(kOutside, level == LTVector{} ? LTRotation{} : MakeRotationFromForwardUp(Normalized(level)), 0);
    GetMonsters()->QueuePendingAdd(monster);  // without the animation of its row: nobody sees it come
    Park(*monster);
    return monster;
}
