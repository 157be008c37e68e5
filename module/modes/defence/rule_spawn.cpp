// Which monsters come when, and how one of them is made.
#include "ai/scripted/inventory.h"
#include "ai/states/controller.h"
#include "data/ai_tables.h"
#include "engine/host_table.h"
#include "modes/defence/controller.h"
#include "modes/defence/object_manager.h"
#include "modes/defence/rule.h"
#include "modes/defence/server_object.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/room_info.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <string>
#include <utility>

namespace {

// Scripts write these numbers into the type column of their rows. A row with another type never
// comes due, since CheckRespawnCondition turns it down.
enum Condition : int { kByTime = 0, kByKills = 1 };

constexpr int kMostMonsters = 10000;  ///< of one kind in a row
constexpr int kMostRows = 10000;

/// The numbered rows of a script: each is a text, whose commas part its values.
template <class Row>
std::vector<Row> ReadRows(const std::string& countName, const std::string& rowName,
                          bool (*read)(std::istringstream& text, Row& row)) {
    int count = 0;
    ReadScriptValues({{countName, &count}});
    std::vector<Row> rows;
    bool hasToldOfMissing = false;
    // Rows are numbered from 0 to the count less one. A missing or broken row is left out and the
    // reading goes on, so the place in the result needn't be the number in the script.
    for (int i = 0; i < std::min(count, kMostRows); ++i) {
        const std::string name = rowName + std::to_string(i);
        std::string text;
        if (!HasScriptValue(name)) {
            // The first gap is logged and later ones stay silent, so a count that is far too high
            // doesn't flood the log.
            if (!std::exchange(hasToldOfMissing, true)) PrintLog(PrintLevel::Error, "%s of %d is missing", name, count);
            continue;
        }
        if (!GetScriptString(name, text)) continue;
        // The stream parts values at white space, so commas have to become spaces. That also means
        // a kind's name can't contain a space.
        std::ranges::replace(text, ',', ' ');
        std::istringstream values(text);
        if (Row row; read(values, row))
            rows.push_back(std::move(row));
        else
            PrintLog(PrintLevel::Error, "%s isn't a whole row: %s", name, text);
    }
    // One look past the end finds a count that is too low: with a count of 5, the rows 0 to 4 are
    // read, and an existing row 5 is reported.
    if (const std::string next = rowName + std::to_string(count); HasScriptValue(next))
        PrintLog(PrintLevel::Error, "%s doesn't count: %s is only %d", next, countName, count);
    return rows;
}

bool ReadRespawn(std::istringstream& text, AI2RespawnData& row) {
    // Once one value fails, the stream refuses the rest, so a single test at the end covers all
    // five. "1,0,5,2,0.5" reads as round 1, by time, from second 5, control row 2, 0.5 seconds
    // apart.
    return !!(text >> row.nRound >> row.nType >> row.fValue0 >> row.nControlNum >> row.fTimeRespawnDelay);
}

bool ReadControl(std::istringstream& text, AI2ControlData& row) {
    if (!(text >> row.nAIId >> row.nTeamIndex)) return false;
    // After the id and the team come pairs of kind and count up to the end of the text.
    // "3,1,Stagger,4,Sprinter,2" gives id 3, team 1 and a sum of 6. A name without a number spoils
    // the whole row.
    for (stNameData kind; text >> kind.strName;) {
        if (!(text >> kind.nCount)) return false;
        kind.nCount = std::clamp(kind.nCount, 0, kMostMonsters);
        // The sum takes the clamped counts. UpdateRespawnRows relies on it matching the kinds when
        // it looks up whose turn it is.
        row.nAiCount += kind.nCount;
        row.push_back(kind);
    }
    return !row.m_Names.empty();
}

bool ReadEvent(std::istringstream& text, AI2EventRespawnData& row) {
    if (!(text >> row.nRound >> row.nTeamIndex >> row.nType >> row.nValue0 >> row.strName >> row.nNum)) return false;
    row.nNum = std::clamp(row.nNum, 0, kMostMonsters);
    return true;
}

}  // namespace

const AI2RuleKeys& CGameRuleAI2Mode::GetKeys() const {
    static const AI2RuleKeys keys;
    return keys;
}

void CGameRuleAI2Mode::ReadMaxRound() {
    ReadScriptValues({{GetRoomInfo()->nDifficulty == 0 ? "AI2_MAXROUND_EASY" : "AI2_MAXROUND_NOMAL", &m_nMaxRound}});
}

// --- Rows

/// Goals come last: they count what the rows of a round will send, without those who don't count.
void CGameRuleAI2Mode::ReadRespawnTables() {
    const AI2RuleKeys& keys = GetKeys();
    m_RespawnRows = ReadRows<AI2RespawnData>(keys.respawnCount, keys.respawnRow, ReadRespawn);
    m_ControlRows = ReadRows<AI2ControlData>(keys.controlCount, keys.controlRow, ReadControl);
    m_EventRows = ReadRows<AI2EventRespawnData>(keys.eventCount, keys.eventRow, ReadEvent);
    NameUnknownRows();
    m_RoundGoals.assign(static_cast<std::size_t>(std::clamp(m_nMaxRound, 0, 1000)), 0);
    for (int round = 1; round <= static_cast<int>(m_RoundGoals.size()); ++round)
        ForEachMonsterOf(round, [&](const std::string& kind, int count) {
            // Unknown kinds don't come and uncounted ones add no progress, so counting either
            // would put the goal out of reach.
            if (m_Kinds.contains(kind) && IsCountedKind(kind)) m_RoundGoals[round - 1] += count;
        });
    m_nGoal = GetRoundGoal(GetRound());
    SendClearMonsterCount({});
}

/// What they ask for doesn't come.
void CGameRuleAI2Mode::NameUnknownRows() const {
    // One set serves kinds and control numbers alike, so each is logged once however many rows
    // name it.
    std::set<std::string> unknown;
    const auto check = [&](const std::string& kind) {
        if (!m_Kinds.contains(kind) && unknown.insert(kind).second)
            PrintLog(PrintLevel::Error, "%s has no monster \"%s\"", m_strMapName, kind);
    };
    for (const AI2ControlData& row : m_ControlRows)
        for (const stNameData& kind : row.m_Names) check(kind.strName);
    for (const AI2EventRespawnData& row : m_EventRows) check(row.strName);
    for (const AI2RespawnData& row : m_RespawnRows)
        if (!FindControlRow(row.nControlNum) && unknown.insert(std::to_string(row.nControlNum)).second)
            PrintLog(PrintLevel::Error, "%s: nobody comes for control row %d, which is missing", m_strMapName,
                     row.nControlNum);
}

// If two rows share an id, the first one counts. The pointer leads into m_ControlRows and is good
// until the tables are read again.
const AI2ControlData* CGameRuleAI2Mode::FindControlRow(int number) const {
    const auto row = std::ranges::find(m_ControlRows, number, &AI2ControlData::nAIId);
    return row == m_ControlRows.end() ? nullptr : &*row;
}

// A control row counts once for each respawn row that names it: two rows calling for the same 4
// monsters make 8.
void CGameRuleAI2Mode::ForEachMonsterOf(int round, const KindStep& step) const {
    for (const AI2RespawnData& row : m_RespawnRows)
        if (const AI2ControlData* const control = row.nRound == round ? FindControlRow(row.nControlNum) : nullptr)
            for (const stNameData& kind : control->m_Names) step(kind.strName, kind.nCount);
    for (const AI2EventRespawnData& row : m_EventRows)
        if (row.nRound == round) step(row.strName, row.nNum);
}

bool CGameRuleAI2Mode::CheckRespawnCondition(int type, float value) const {
    // Without a round manager there is no clock, and nothing comes by time.
    if (type == kByTime) return g_pRoundMgr && g_pRoundMgr->m_fRoundPlayTime2 >= value;
    return type == kByKills && static_cast<float>(m_nProgress) >= value;
}

bool CGameRuleAI2Mode::CanMoreCome() const {
    const auto isToCome = [this](int type, float value) {
        // Time passes by itself, so a row by time will still come due. A row by kills must be due
        // already: with 15 kills, one that waits for 20 has no monster left to bring it there.
        return type == kByTime || CheckRespawnCondition(type, value);  // nobody is left to kill
    };
    const auto sends = [&](const AI2RespawnData& row) {
        const AI2ControlData* const control = row.nRound == GetRound() ? FindControlRow(row.nControlNum) : nullptr;
        // A row that has begun needs no condition any more, it just runs until its sum is reached.
        return control && row.m_nSpawned < control->nAiCount &&
               (row.m_nSpawned > 0 || isToCome(row.nType, row.fValue0));
    };
    const auto happens = [&](const AI2EventRespawnData& row) {
        return row.nRound == GetRound() && !row.bIsUse && isToCome(row.nType, static_cast<float>(row.nValue0));
    };
    return std::ranges::any_of(m_RespawnRows, sends) || std::ranges::any_of(m_EventRows, happens);
}

// --- Who is due

void CGameRuleAI2Mode::UpdateSpawns(float seconds) {
    if (m_bSpawnPaused || !GetMonsters()) return;
    UpdateRespawnRows(seconds);
    UpdateEventRespawns(seconds);
    const auto isAlive = [](const auto& entry) { return entry.second->IsAlive(); };
    // The round goes on as long as somebody can come or is alive. Past this line the goal may
    // still be unmet, and the round would wait for it forever.
    if (CanMoreCome() || std::ranges::any_of(GetMonsters()->m_mapAIObjects, isAlive)) return;
    // Some of those who were counted may never come, or not count when they die. But where nobody has a place to come
    // from, nothing is won.
    if (m_nProgress > 0 || m_TeamsWithoutPoint.empty())
        m_bRoundOver = true;
    else
        m_End.Decide(kMonsterTeam);
}

/// The kinds of a row come one after the other.
void CGameRuleAI2Mode::UpdateRespawnRows(float seconds) {
    for (AI2RespawnData& row : m_RespawnRows) {
        const AI2ControlData* const control = row.nRound == GetRound() ? FindControlRow(row.nControlNum) : nullptr;
        if (!control || row.m_nSpawned >= control->nAiCount) continue;
        // The condition guards the first monster only. After that the row goes by its delay, even
        // if its condition no longer held.
        if (row.m_nSpawned == 0 && !CheckRespawnCondition(row.nType, row.fValue0)) continue;
        row.m_fElapsed += seconds;
        // The first monster comes as soon as the row is due, the delay lies between it and the
        // next ones.
        if (row.m_nSpawned > 0 && row.m_fElapsed < row.fTimeRespawnDelay) continue;
        row.m_fElapsed = 0;
        // The count goes up before the spawn, whether or not the spawn works. A monster that can't
        // be made is passed over, not tried again, and the row still comes to its end.
        int place = row.m_nSpawned++;
        // Walks along the kinds to find whose turn it is. With 4 Stagger and 2 Sprinter, place 3
        // is the last Stagger; place 4 loses 4, becomes 0 and gives the first Sprinter.
        for (const stNameData& kind : control->m_Names) {
            if (place < kind.nCount) {
                SpawnFromRow(kind.strName, control->nTeamIndex);
                break;
            }
            place -= kind.nCount;
        }
    }
}

void CGameRuleAI2Mode::UpdateEventRespawns(float) {
    for (AI2EventRespawnData& row : m_EventRows) {
        if (row.nRound != GetRound() || row.bIsUse) continue;
        if (!CheckRespawnCondition(row.nType, static_cast<float>(row.nValue0))) continue;
        // An event happens once, and all its monsters come in the same update.
        row.bIsUse = true;
        for (int i = 0; i < row.nNum; ++i) SpawnFromRow(row.strName, row.nTeamIndex);
    }
}

AI2ServerObject* CGameRuleAI2Mode::SpawnFromRow(const std::string& kind, int team) {
    AI2ServerObject* const monster = PrepareMonster(kind, true);
    if (!monster) return nullptr;
    // A team of -1 leaves the choice to the kind, whose own team stands in the script.
    if (team == -1) ReadScriptValues({{kind + GetKeys().teamIndex, &team, 0}});
    MonsterPlace place;
    if (!m_StartPoints.PickStartPoint(team, place)) {
        // The set does more than keep the log short: UpdateSpawns reads it to tell a round that
        // was cleared from one where nobody found a place to come from.
        if (m_TeamsWithoutPoint.insert(team).second)
            PrintLog(PrintLevel::Error, "%s: the level has no open AI2StartPoint of team %d", kind, team);
        // The monster was already made by the manager, so it goes back there instead of staying
        // behind without a place.
        GetMonsters()->DeleteAIObject(*monster);
        return nullptr;
    }
    PlaceMonster(*monster, place, team);
    QueueMonster(*monster);
    return monster;
}

// --- How one is made

AI2ServerObject* CGameRuleAI2Mode::PrepareMonster(const std::string& name, bool graded) {
    AI2ServerObjectManager* const monsters = GetMonsters();
    const auto kind = m_Kinds.find(name);
    if (!monsters || kind == m_Kinds.end()) return nullptr;
    AI2ServerObject* const monster = monsters->CreateAI2Object(kind->second, name);
    if (!monster) return nullptr;
    // The monster keeps a pointer to the rule's own way points, so the rule has to outlive it.
    monster->m_pNodeGraph = &m_WayPoints;
    // Naming the class calls exactly its version and passes by any override in the controller's
    // own class.
    monster->GetController()->AIObjectController::ChangeState(kAIStateIdle);
    // Grades count from 0 while rounds count from 1, so round 1 takes grade entry 0. Ungraded
    // monsters, such as the parked ones, get the default values.
    monster->SetGradeValues(graded ? m_Grades.GetGradeValues(kind->second, GetRound() - 1) : AI2GradeValues{});
    monster->SetKindId(kind->second);
    monster->LoadKindRecord();
    // The map's name goes into both the function and its argument: for Stagger on a map X,
    // InitializeToAI_X is called with Stagger_X. ApplyTuning comes after it, so that it finds the
    // values the script has set.
    CallScriptFunction("InitializeToAI_" + m_strMapName, name + "_" + m_strMapName,
                       static_cast<AIServerObjectEx&>(*monster));
    monster->ApplyTuning();
    ForEachPerson(PlaysInMatch, [&](CCharacter& player) { monster->AddPlayerInfo(&player); });
    monster->SetOwnerManager(monsters);
    return monster;
}

void CGameRuleAI2Mode::PlaceMonster(AI2ServerObject& monster, const MonsterPlace& place, int team) {
    monster.m_nStartNode = place.groupType;
    monster.m_nStartPoint = place.number;
    monster.OnSpawn(place.position, place.rotation, team);
}

void CGameRuleAI2Mode::QueueMonster(AI2ServerObject& monster) {
    const std::string& animation = FindAIObjectTypeColumns(monster.m_nKindId).Text("spawn_animation");
    // The animation has to be set before the monster is queued. Kinds with an empty column come
    // without one.
    if (!animation.empty()) monster.SetSpawnAnimation(animation);
    GetMonsters()->QueuePendingAdd(&monster);
}

void CGameRuleAI2Mode::CreateAIObject(const std::string& kind, const LTVector& position, const LTRotation& rotation,
                                      HOBJECT aggressor, bool counted, int startNode) {
    // From the last round on, no Crawler is made this way, whoever asks for it.
    if (kind == "Crawler" && GetRound() >= m_nMaxRound) return;
    AI2ServerObject* const monster = PrepareMonster(kind, true);
    if (!monster) return;
    monster->m_nStartNode = startNode;
    monster->OnSpawn(position, rotation, 0);
    // Aggressor and counting are set before the monster is queued, so it enters the manager's list
    // with both in place.
    monster->m_hAggressor = aggressor;
    monster->m_bCounted = counted;
    QueueMonster(*monster);
}

void CGameRuleAI2Mode::RemoveAllMonsters() {
    AI2ServerObjectManager* const monsters = GetMonsters();
    if (!monsters) return;
    for (const auto& [index, object] : monsters->m_mapAIObjects)
        if (AIServerObject* const monster = AsMonster(object); monster && monster->m_pSpawnGuardTimer)
            monster->m_pSpawnGuardTimer->m_bDone = true;
    // The flags cover just the call between them. Deaths have to be reported within
    // KillAllAIObjects, as one that came later would count as a kill again.
    m_bRemovingAll = monsters->m_bRemovingAll = true;
    monsters->KillAllAIObjects(nullptr, true);
    m_bRemovingAll = monsters->m_bRemovingAll = false;
}
