// The tactical points of a map: path points by their names, what the script joins, and what the host table adds.
#include "bots/bot_points.h"

#include "bots/bot_path_point.h"
#include "bots/bot_path_script.h"
#include "bots/bot_script_values.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"
#include "shell/utils.h"
#include "world/bomb_sites.h"

#include <algorithm>

namespace {

constexpr const char* kDefaultMapName = "DERAZIVIDO";
// In a move_target column this number means that there is no target.
constexpr int kNoMoveTarget = 255;
constexpr int kMoveTargets = 4;
constexpr int kMostVariants = 1000;  // of a group: a script can say anything
// The place in this list is the group number that GetFlagGroup takes: BL_A is 0, DEF_B is 9. A
// changed order would give callers other groups.
constexpr std::array<const char*, AIBotPointManagerEx::kFlagGroups> kGroupNames = {
    "BL_A", "BL_B", "BL_MID", "BL_SNIPER", "GR_A", "GR_B", "GR_MID", "GR_SNIPER", "DEF_A", "DEF_B"};

std::string GetPointMapName() {
    const int mapIndex = GetCurrentMapIndex();
    // The script function has to run first: it leaves the name in the value that is read next.
    CallScriptFunction("SetAIBot_PointEx_MapName", mapIndex);
    const std::string name = ReadBotText("AIBOT_POINTEX_MAPNAME");
    if (!name.empty()) return name;
    g_pServer->Print(PrintLevel::Debug, FormatString("wrong map index %d", mapIndex));
    return kDefaultMapName;
}

/// Numbers of the path points whose names begin like that, whatever the letter case.
std::vector<int> FindPointsNamed(std::string_view beginning) {
    std::vector<int> found;
    for (const auto& [index, data] : AIBotPathScriptManager::GetPathPointMap())
        if (ToLowerCopy(data->name).starts_with(beginning)) found.push_back(index);
    return found;
}

std::string Numbered(const char* name, int number) { return name + std::to_string(number); }

// Without the table the result is a default row, which LoadFlagPoints tests before it reads any
// column.
HostRow FindFlagRow(int id) {
    const HostTable* const table = g_pServer->GetHostTable(kBotFlagPointTable);
    return table ? table->FindRowByKey3(GetCurrentMapIndex(), 0, id) : HostRow();
}

// The column numbers run on through the phases: phase 1 reads phase_1 to phase_4, phase 4 reads
// phase_13 to phase_16. Phase 0 has no columns and keeps its zeros. Both teams get the same phase
// chances, but each has its own grenade chance, in chance_4 and chance_5.
void ReadFlagRow(AIBotPointFlag& point, HostRow row) {
    for (int side = 0; side < AIBotPointFlag::kTeams; ++side) {
        const int index = AIBotPointFlag::kGrenadeChance + side;
        point.SetChance(index, static_cast<std::uint8_t>(row.Int(Numbered("chance_", index).c_str())));
    }
    int number = 0;
    for (int phase = 1; phase < AIBotPointFlag::kPhases; ++phase)
        for (int column = 0; column < AIBotPointFlag::kColumns; ++column) {
            const int chance = row.Int(Numbered("phase_", ++number).c_str());
            for (int team = 0; team < AIBotPointFlag::kTeams; ++team) point.SetPhaseChance(team, phase, column, chance);
        }
    for (int i = 1; i <= kMoveTargets; ++i) {
        const int target = row.Int(Numbered("move_target_", i).c_str());
        if (target != kNoMoveTarget) point.moveTargets.push_back(target);
    }
}

}  // namespace

// Flag points come first because nearly all later steps look them up. Bomb sites are linked before
// the hidden flags are marked, so a flag point hidden from below can still be the one linked to a
// site.
void AIBotPointManagerEx::Load() {
    Clear();
    const std::string mapName = GetPointMapName() + "_Flag_Point";
    LoadFlagPoints(mapName);
    LoadPlantPoints();
    LoadCoverPoints(mapName);
    LoadSniperPoints(mapName);
    LoadJumpPoints(mapName);
    LoadHiddenFlags(mapName);
    LoadFlagGroups(mapName);
}

void AIBotPointManagerEx::LoadFlagPoints(const std::string& mapName) {
    for (const int index : FindPointsNamed("flag")) {
        AIBotPointFlag& point = m_FlagPoints.emplace(index, index).first->second;
        if (const HostRow row = FindFlagRow(index)) ReadFlagRow(point, row);
    }
    const int count = GetFlagPointCount();
    // The pairs go by the number of flag points and not by their ids: 3 points make 6 pairs out of
    // 1 to 3. For a pair outside of that range CopyFlagPath finds nothing, and GetFlagRoute leads
    // straight on.
    for (int from = 1; from <= count; ++from)
        for (int to = 1; to <= count; ++to)
            if (from != to)
                m_FlagPaths[{from, to}] =
                    ReadBotNumbers(mapName + "_Path_" + std::to_string(from) + "_" + std::to_string(to));
}

void AIBotPointManagerEx::LoadPlantPoints() {
    for (int site = 0; site < CBombSites::kMaxSites; ++site) {
        LTVector place;
        if (!CBombSites::GetInstance().GetSitePosition(site, place)) continue;
        AIBotPointPlant& point = m_PlantPoints.try_emplace(site, site, place).first->second;
        // The map doesn't move its elements when others are added, so the address stays good until
        // Clear. If two sites share their nearest flag point, it keeps the later site.
        if (AIBotPointFlag* const flag = FindNearestFlagPoint(place)) flag->plantLink = &point;
    }
}

void AIBotPointManagerEx::LoadCoverPoints(const std::string& mapName) { LoadLinkedPoints("cover", mapName, "Cover"); }
void AIBotPointManagerEx::LoadSniperPoints(const std::string& mapName) { LoadLinkedPoints("snipe", mapName, "Sniper"); }

// Runs once for covers and once for snipers, into the same map. The sniper links are read second
// and can therefore name cover points as well. Ids that match no loaded point are skipped.
void AIBotPointManagerEx::LoadLinkedPoints(const char* pointName, const std::string& mapName, const char* link) {
    for (const int index : FindPointsNamed(pointName)) m_CoverPoints.emplace(index, index);
    for (const int id : ReadBotNumbers(mapName + "_Group_" + link)) {
        AIBotPointFlag* const flag = FindFlagPoint(id);
        if (!flag) continue;
        // The id is padded to four digits: flag point 12 with the link Cover reads
        // "_0012_Link_Cover" after the map name.
        for (const int coverId : ReadBotNumbers(mapName + FormatString("_%04d_Link_%s", id, link))) {
            AIBotPointCover* const cover = FindCoverPoint(coverId);
            if (!cover) continue;
            flag->coverLinks.push_back(cover);
            // One linked cover is enough for a certain stand by; a flag point without any keeps 0.
            flag->SetChance(AIBotPointFlag::kStandByChance, 100);
        }
    }
}

void AIBotPointManagerEx::LoadJumpPoints(const std::string& mapName) {
    for (const int index : FindPointsNamed("jump")) m_JumpPoints.emplace(index, index);
    // This value only switches the routes on or off, its content isn't used. The jump points
    // themselves are loaded either way.
    if (ReadBotText(mapName + "_Group_Jump_Start").empty()) return;
    const std::string names = ReadBotText(mapName + "_Group_Jump");
    for (std::string_view rest = names; !rest.empty();) {
        const std::string_view piece = rest.substr(0, rest.find(','));
        // The last piece has no comma behind it, so its size plus 1 would exceed the rest; the
        // minimum keeps the cut within the text. From "3_7, 7_3" the first round takes "3_7" and
        // leaves " 7_3", which Trim cleans before it becomes a key.
        rest.remove_prefix(std::min(piece.size() + 1, rest.size()));
        const std::string name(Trim(piece));
        std::vector<int> route = ReadBotNumbers(mapName + "_Jump_" + name);
        // The name is the key that GetJumpRoute builds from two ids. When a name is listed twice,
        // the first route stays.
        if (!route.empty()) m_JumpRoutes.emplace(name, std::move(route));
    }
}

void AIBotPointManagerEx::LoadHiddenFlags(const std::string& mapName) {
    for (const int id : ReadBotNumbers(mapName + "_Group_Hidden"))
        if (AIBotPointFlag* const flag = FindFlagPoint(id)) flag->isHidden = true;
}

void AIBotPointManagerEx::LoadFlagGroups(const std::string& mapName) {
    for (int group = 0; group < kFlagGroups; ++group) {
        const std::string name = mapName + "_Group_" + kGroupNames[group] + "_";
        // A missing count reads as 0 and leaves the group empty.
        const int count = std::min(ReadBotNumber(name + "Count"), kMostVariants);
        for (int number = 1; number <= count; ++number) {
            const std::vector<int> ids = ReadBotNumbers(name + std::to_string(number));
            // Numbers without a list are skipped, so a variant's index in the group may be lower
            // than its number in the script would suggest.
            if (ids.empty()) continue;
            // Added before its ids are looked up, so a variant whose ids are all unknown remains
            // as an empty list.
            std::vector<AIBotPointFlag*>& variant = m_FlagGroups[group].emplace_back();
            for (const int id : ids)
                if (AIBotPointFlag* const flag = FindFlagPoint(id)) variant.push_back(flag);
        }
    }
}
