// Which monsters come when, and where.
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/rule.h"
#include "modes/tower_canyon/script_rows.h"
#include "modes/tower_canyon/server_object.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>
#include <cstdlib>

// --- What the scripts say

void CAI3Base_GameRule::LoadRespawnData() {
    m_LevelGroups.clear();  // they point into the rows
    m_RespawnRows.clear();
    m_PointGroups.clear();
}

void CAI3Base_GameRule::ReadPointGroups(const std::string& countName, const std::string& prefix) {
    // Rows and spawning cut a group's number to 8 bits, so nobody can ask for one above 255.
    constexpr int kMostGroups = 256;
    int count = 0;
    ReadScriptValues({{countName, &count}});
    for (int group = 0; group < std::min(count, kMostGroups); ++group) {
        const std::string name = prefix + std::to_string(group);
        // A gap doesn't shift the numbers: if "1" is missing, group 2 is still group 2.
        if (!HasScriptValue(name)) continue;  // a count may be beyond all sense
        for (const std::string& point : ReadScriptRow(name)) m_PointGroups[group].push_back(std::atoi(point.c_str()));
    }
}

int CAI3Base_GameRule::PrepareLevelRespawnGroups(int level, std::uint32_t wait) {
    constexpr int kMostOfOneKind = 10'000;
    int monsters = 0;
    for (const AI3RespawnData& row : m_RespawnRows) {
        if (row.m_Round != level) continue;
        // With no room for a living monster the group would never empty its list, and the level
        // would never end.
        if (row.m_RespawnMaxCount <= 0) {
            PrintLog(PrintLevel::Error, "%s: a row of level %d lets no monster live", m_strMapName, level);
            continue;
        }
        // Parts of a second are dropped: an interval of 0.5 becomes 0, and then as many come at
        // once as there is room for.
        AI3SpawnGroup group{.m_nMaxAlive = row.m_RespawnMaxCount,
                            .m_nInterval = std::max(TruncateToInt32(row.m_fRespawnTime), 0),
                            .m_nPointGroup = row.m_RespawnPointGroup & 0xFF};
        // A start time of 2.5 seconds after a break of 7000 ms makes 9500 ms. Below 0 it is set to
        // 0, as the timer takes an unsigned number.
        const float delay = row.m_fStartTime * 1000 + static_cast<float>(wait);
        group.m_Timer.Start(static_cast<std::uint32_t>(std::max(TruncateToInt32(delay), 0)));
        for (const RespawnAIDataEx& entry : row.m_AIList) {
            const int count = std::clamp(entry.m_AICount, 0, kMostOfOneKind);
            // An entry for three monsters is put in as three pointers to the same entry, so the
            // rows mustn't change while groups exist.
            group.m_Waiting.insert(group.m_Waiting.end(), static_cast<std::size_t>(count), &entry);
            AnnounceBossSpawn(entry.m_scriptName, entry.m_modelId);
        }
        // With a single entry all pointers are equal, and there is nothing to mix.
        if (row.m_AIList.size() != 1) Shuffle(group.m_Waiting);
        monsters += static_cast<int>(group.m_Waiting.size());
        // A row without monsters is added too. It keeps BeginLevel() from deciding the match, and
        // UpdateGroup() removes it.
        m_LevelGroups.push_back(std::move(group));
    }
    return monsters;
}

bool CAI3Base_GameRule::IsSpawnFinished() {
    AI3ServerObjectManager* const monsters = GetAI3Manager();
    // A group goes as soon as its last monster has been sent out, so the living have to be looked
    // for separately. Summoned ones hold up the level as well, though CountMonsters() leaves them
    // out.
    return m_LevelGroups.empty() && monsters &&
           std::ranges::none_of(monsters->m_mapAIObjects, [](const auto& entry) { return entry.second->m_bAlive; });
}

void CAI3Base_GameRule::ClearRespawnGroups() { m_LevelGroups.clear(); }

int CAI3Base_GameRule::CountMonsters() const {
    std::size_t count = 0;
    for (const AI3SpawnGroup& group : m_LevelGroups) count += group.m_Waiting.size();
    if (const AI3ServerObjectManager* const monsters = GetAI3Manager())
        for (const auto& [index, object] : monsters->m_mapAIObjects) {
            const auto* const monster = dynamic_cast<const AI3ServerObject*>(object);
            count += monster && monster->m_bAlive && !monster->m_bSummoned;
        }
    return static_cast<int>(count);
}

// --- Who is due

void CAI3Base_GameRule::UpdateRespawnGroups(float) {
    // After a removal the next group has moved to the same place, so the index stays.
    for (std::size_t place = 0; place < m_LevelGroups.size();)
        if (UpdateGroup(place)) ++place;
}

/// False when all of the group have come: it goes.
bool CAI3Base_GameRule::UpdateGroup(std::size_t place) {
    AI3ServerObjectManager* const monsters = GetAI3Manager();
    AI3SpawnGroup& group = m_LevelGroups[place];
    if (group.m_Waiting.empty()) {
        // The reference to the group is invalid from here on, hence the return right after it.
        m_LevelGroups.erase(m_LevelGroups.begin() + static_cast<std::ptrdiff_t>(place));
        return false;
    }
    // The dead, and those the manager no longer knows, make room for others.
    std::erase_if(group.m_Spawned, [&](int index) {
        const AIServerObjectBase* const monster = monsters ? monsters->GetAIObject(index) : nullptr;
        return !monster || !monster->m_bAlive;
    });
    const int room = group.m_nMaxAlive - static_cast<int>(group.m_Spawned.size());
    // Asked before the timer, so a full group doesn't restart it. If the interval has run out
    // meanwhile, the next monster comes as soon as one dies.
    if (room <= 0 || !monsters) return true;
    group.m_Timer.Update(g_pServer->Milliseconds());
    if (group.m_Timer.IsRunning()) return true;
    group.m_Timer.Start(static_cast<std::uint32_t>(group.m_nInterval) * 1000);
    // With room for 5 and 8 waiting, an interval of 0 sends 5 now; any other interval sends one
    // each time.
    const int due = group.m_nInterval == 0 ? std::min(room, static_cast<int>(group.m_Waiting.size())) : 1;
    // The place is checked before each monster, because ClearRespawnGroups() may have emptied the
    // list since the last one.
    for (int i = 0; i < due && place < m_LevelGroups.size(); ++i) SpawnNext(place);
    return true;
}

/// Whoever can't be made never comes: the level would have no end.
void CAI3Base_GameRule::SpawnNext(std::size_t place) {
    AI3SpawnGroup& group = m_LevelGroups[place];
    if (group.m_Waiting.empty()) return;
    const RespawnAIDataEx& entry = *group.m_Waiting.back();
    // Taken off before it is made, so a failure isn't tried again and can't block the group. The
    // entry itself lies in the rows and stays valid.
    group.m_Waiting.pop_back();
    const std::string kind = entry.m_scriptName + "|" + entry.m_AIName + "|" + std::to_string(entry.m_modelId);
    // A kind that has failed once is skipped for the rest of the match.
    if (m_Missing.contains(kind)) return;
    AIServerObjectEx* const created =
        GetAI3Manager()->CreateAI3Object(entry.m_modelId, entry.m_AIName, entry.m_scriptName);
    auto* const monster = dynamic_cast<AI3ServerObject*>(created);
    if (!monster) {
        m_Missing.insert(kind);
        if (!created) return;
        PrintLog(PrintLevel::Error, "%s: \"%s\" with row %d of host table 22 is a monster of another mode",
                 m_strMapName, entry.m_AIName, entry.m_modelId);
        GetAI3Manager()->ReturnAIObject(created);
        created->ResetForReuse();
        return;
    }
    // Set only when a monster has really been made: BeginLevel() decides by it between win and
    // loss.
    m_bHasPlayed = true;
    group.m_Spawned.push_back(monster->GetAIIndex());
    SpawnAtGroupPoint(*monster, group.m_nPointGroup);
}

// --- How one comes into the level

void CAI3Base_GameRule::SpawnAtGroupPoint(AI3ServerObject& monster, int group) {
    const auto points = m_PointGroups.find(group & 0xFF);
    // A group without points isn't left out: its monster goes to point 0, and the log names the
    // group once.
    int point = 0;
    if (points != m_PointGroups.end() && !points->second.empty())
        point = points->second[static_cast<std::size_t>(GetRandomInt(0, static_cast<int>(points->second.size()) - 1))];
    else if (const std::string name = "group " + std::to_string(group); m_Missing.insert(name).second)
        PrintLog(PrintLevel::Error, "%s: %s has no respawn points", m_strMapName, name);
    if (AI3ServerObjectManager* const monsters = GetAI3Manager()) monsters->PlaceAtRespawnPoint(monster, point);
    m_Grades.ApplyGrade(monster, m_fHealthRate);
}
