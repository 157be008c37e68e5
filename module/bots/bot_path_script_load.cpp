// The script of a map for its bots. What is wrong in it is told, and doesn't keep the rest from loading.
#include "bots/bot_path_script.h"

#include "bots/bot_path_point.h"
#include "bots/bot_script_values.h"
#include "bots/map_info.h"
#include "data/map_bute.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// Indexed by team number; the names are part of the script's keys.
constexpr std::array<std::string_view, 2> kTeamNames = {"bl", "gr"};
// Indexed by weapon class. "common" has to stay last, at kCommonClass, because LoadDefaults stops
// before it.
constexpr std::array<std::string_view, AIBotPathScript::kWeaponClasses> kWeaponClassNames = {
    "pistol", "shotgun",  "submachinegun", "rifle",  "sniper",     "machinegun",  "equip",
    "strike", "ghostkit", "bomb",          "except", "bombstrike", "specialkick", "common"};
constexpr std::string_view kRandomLoopName = "loop";  // how the names of all random loops begin

struct ChanceTexts {
    std::string_view key;
    int highest;  ///< chance that a script can give
    const char* loader;
    const char* used;
};
// LoadChances tries each number from here to the highest as part of a key, so a chance of 4 in a
// script is never looked for.
constexpr int kLowestChance = 5;
// In the order of ChanceKind, which indexes it. The third and fourth entries end at 24, so a key
// with "grenade_30_" isn't read.
constexpr ChanceTexts kChanceTexts[] = {{"walk", 100, "LoadChanceWalk", "Walk"},
                                        {"jump", 100, "LoadChanceJump", "Jump"},
                                        {"grenade", 24, "LoadChanceGrenadChange", "GrenadChange"},
                                        {"grenadthrow", 24, "LoadChanceGrenadThrow", "GrenadThrow"}};

/// Whoever tries out a map hears of its faults.
void Report(const std::string& text) {
    if (GetRoomInfo()->bStartWithAnyPlayer) g_pServer->Print(PrintLevel::Error, text);
}

void ReportUnknown(const char* loader, const std::string& key, const std::string& name) {
    Report(FormatString("AIBotPathScript::%s() - '%s' -> Index '%s' Dedit Find Fail. ", loader, key.c_str(),
                        name.c_str()));
}

/// The values whose names end in 1, 2, 3 and so on, up to the first that is missing or empty.
template <class Use>
void ForEachValue(const std::string& name, Use use) {
    // A gap ends the list: with 1, 2 and 4 present, 4 is not read. A return inside the callback
    // leaves only the current value, and the next number still follows.
    for (int number = 1;; ++number) {
        const std::string key = name + std::to_string(number);
        const std::string value = ReadBotText(key);
        if (value.empty()) return;
        use(key, value);
    }
}

// Commas and spaces both separate, in any number, so "a, b,,c" gives a, b and c. A name therefore
// can't contain a space.
std::vector<std::string> SplitNames(std::string_view text) {
    constexpr std::string_view kBetween = ", ";
    std::vector<std::string> names;
    while (true) {
        // When only separators are left the search gives npos, which min turns into the whole
        // length, and the text becomes empty.
        text.remove_prefix(std::min(text.find_first_not_of(kBetween), text.size()));
        if (text.empty()) return names;
        names.emplace_back(text.substr(0, text.find_first_of(kBetween)));
        text.remove_prefix(names.back().size());
    }
}

}  // namespace

// The order matters. The prefix begins the keys that follow, loops must be known before the routes
// that name them, and both collect in m_Areas the areas that LoadPathPointIndex pairs up. Path
// points must already be registered, since the numbers in the script are checked against them.
void AIBotPathScript::Load() {
    const int mapIndex = GetCurrentMapIndex();
    // Comes before the check of the map file, so it also runs for maps that stop there.
    InitBotRotation(mapIndex);
    const MapBute* const map = GetMapBute(mapIndex);
    if (!map || map->MapFileName.View().find('.') == std::string_view::npos) return;
    LoadScriptPrefix(mapIndex);
    LoadLoopStrategicIndex();
    for (const int team : {0, 1}) LoadTeam(team);
    LoadJumpLink();
    LoadPathPointIndex();
    LoadChances(kWalk);
    LoadChances(kJump);
    for (const int team : {0, 1}) LoadGrenadeAttackPoint(team);
    LoadChances(kGrenadeChange);
    LoadChances(kGrenadeThrow);
    for (const int team : {0, 1}) LoadDefaults(team);
}

void AIBotPathScript::InitBotRotation(int mapIndex) {
    CallScriptFunction("InitBotRotationController", mapIndex);
    // Read after the call above, so that the script function can set it for this map. Without a
    // name there is nothing to ignore.
    const std::string function = ReadBotText("BotRotationInitFunction");
    if (function.empty()) return;
    CallScriptFunction(function);
    for (const std::string& point : SplitNames(ReadBotText("BotRotation_Ignore_PathNodes")))
        if (AIBotPathPointData* const data = AIBotPathScriptManager::FindPathPoint(ParseInt(point)))
            data->ignoreBotRotation = true;
}

void AIBotPathScript::LoadScriptPrefix(int mapIndex) {
    // Has to run before the prefix is read, for the same reason.
    CallScriptFunction("InitAIBot_Script_PreFix", mapIndex);
    m_strPrefix = ReadBotText("AIBOT_SCRIPT_PREFIX");
}

// With the prefix "m1_", team 0 and "walk" give "m1_bl_walk". The team isn't checked and must be 0
// or 1.
std::string AIBotPathScript::MakeKey(int team, std::string_view name) const {
    return m_strPrefix + std::string(kTeamNames[team]) + "_" + std::string(name);
}

// Areas and routes.

int AIBotPathScript::FindArea(const std::string& name) const {
    const int id = AIBotPathScriptManager::GetIdByName(name);
    // Having an id isn't enough, because names outlive a map. It must be a loop of this script or
    // an area with a path point here. Names are compared as written, and path points register
    // theirs in small letters, so the script must use small letters for areas.
    const bool isKnown = IsLoop(id) || HasRandomLoop(id) || ABMapInfo::GetInstance().GetFirstPointOfArea(id) != -1;
    return isKnown ? id : -1;
}

void AIBotPathScript::AddArea(int id) {
    // Keeps each id once, so that no pair of areas is loaded twice.
    if (std::ranges::find(m_Areas, id) == m_Areas.end()) m_Areas.push_back(id);
}

BotRoute AIBotPathScript::ReadAreas(const char* loader, const std::string& key, const std::string& value) {
    BotRoute areas;
    for (const std::string& name : SplitNames(value)) {
        const int id = FindArea(name);
        if (id == -1) {
            ReportUnknown(loader, key, name);
            // What stands before the unknown name is kept: "a, x, c" with x unknown gives only a.
            // Going on would join two areas that the script doesn't put next to each other.
            break;
        }
        areas.push_back(id);
        AddArea(id);
    }
    return areas;
}

void AIBotPathScript::LoadLoopStrategicIndex() {
    ForEachValue(m_strPrefix + "loop_", [this](const std::string& key, const std::string& value) {
        BotRoute loop = ReadAreas("LoadLoopStrategicIndex", key, value);
        // The id belongs to the whole key, prefix and number included, so a route names such a
        // loop as "m1_loop_1". A loop is stored even if none of its areas were found.
        m_Loops.emplace(AIBotPathScriptManager::RegisterName(key), std::move(loop));
    });
}

void AIBotPathScript::LoadTeam(int team) {
    for (int weaponClass = 0; weaponClass < kWeaponClasses; ++weaponClass) {
        // Gives names like "m1_bl_rifle_", to which ForEachValue adds 1, 2 and so on.
        const std::string name = MakeKey(team, kWeaponClassNames[weaponClass]) + "_";
        ForEachValue(name, [&](const std::string& key, const std::string& value) {
            BotRoute route = ReadWeaponRoute(key, value);
            // Empty routes are left out, so the counts and indexes cover only routes that lead
            // somewhere.
            if (!route.empty()) m_WeaponRoutes[team].Add(weaponClass, std::move(route));
        });
    }
}

BotRoute AIBotPathScript::ReadWeaponRoute(const std::string& key, const std::string& value) {
    BotRoute route;
    for (const std::string& name : SplitNames(value)) {
        int id = FindArea(name);
        // Random loops are loaded when a route first names one. The second FindArea then succeeds
        // if there was at least one value, and later routes find the loop at once without adding
        // its values again.
        if (id == -1 && ToLowerCopy(name).starts_with(kRandomLoopName)) {
            LoadRandomLoopStrategicIndex(name);
            id = FindArea(name);
        }
        if (id == -1) {
            ReportUnknown("LoadTeam", key, name);
            break;
        }
        route.push_back(id);
        // The areas of a fixed loop were added when the loop was read, so its own id isn't needed
        // for pairing.
        if (!IsLoop(id)) AddArea(id);
    }
    return route;
}

void AIBotPathScript::LoadRandomLoopStrategicIndex(const std::string& name) {
    ForEachValue(m_strPrefix + name + "_", [&](const std::string& key, const std::string& value) {
        BotRoute loop = ReadAreas("LoadRandomLoopStrategicIndex", key, value);
        // Each numbered value is one more choice under the same id. The name is registered without
        // prefix and number, just as routes write it.
        m_RandomLoops.Add(AIBotPathScriptManager::RegisterName(name), std::move(loop));
    });
}

void AIBotPathScript::LoadJumpLink() {
    ForEachValue(m_strPrefix + "jump_", [this](const std::string&, const std::string& value) {
        const std::vector<int> points = ParseIntList(value);
        // The first two numbers are from and to. Further ones are ignored, and a shorter list is
        // skipped.
        if (points.size() >= 2) m_JumpLinks.emplace_back(points[0], points[1]);
    });
    if (m_JumpLinks.empty()) Report("[AIBOT] jump point is empty");
}

void AIBotPathScript::LoadPathPointIndex() {
    // Covers each ordered pair of different areas once. Three areas give 0-1, 0-2, 1-2 and then,
    // backwards, 2-1, 2-0, 1-0.
    const std::size_t count = m_Areas.size();
    for (std::size_t i = 0; i < count; ++i)
        for (std::size_t j = i + 1; j < count; ++j) LoadAreaPaths(m_Areas[i], m_Areas[j]);
    // The test comes before the decrement, so the unsigned index ends at 0 without being used
    // after it wraps.
    for (std::size_t i = count; i-- > 0;)
        for (std::size_t j = i; j-- > 0;) LoadAreaPaths(m_Areas[i], m_Areas[j]);
}

void AIBotPathScript::LoadAreaPaths(int fromArea, int toArea) {
    // The names can't be null, since ids in m_Areas come from the registry. Areas a and b give
    // "m1_a_b_".
    const std::string name = m_strPrefix + *AIBotPathScriptManager::GetNameById(fromArea) + "_" +
                             *AIBotPathScriptManager::GetNameById(toArea) + "_";
    ForEachValue(name, [&](const std::string& key, const std::string& value) {
        // A path should begin and end at the first point of its areas. A mismatch is only
        // reported, and the path is kept as written.
        const auto checkEnd = [&key](int point, int area) {
            const int expected = ABMapInfo::GetInstance().GetFirstPointOfArea(area);
            if (point != expected)
                Report(FormatString("AIBotPathScript::LoadPathPointIndex() - '%s' -> please change Index '%d -> %d'",
                                    key.c_str(), point, expected));
        };
        const std::vector<int> points = ParseIntList(value);
        BotRoute path;
        for (const int point : points) {
            if (path.empty()) checkEnd(point, fromArea);
            if (!AIBotPathScriptManager::FindPathPoint(point)) {
                ReportUnknown("LoadPathPointIndex", key, std::to_string(point));
                break;
            }
            path.push_back(point);
            // True only for the last point of a list without unknown ones. For 4, 9, 99 with 99
            // unknown, the path 4, 9 is stored and its end isn't checked.
            if (path.size() == points.size()) checkEnd(point, toArea);
        }
        if (!path.empty()) m_AreaPaths.Add({fromArea, toArea}, std::move(path));
    });
}

// Chances.

void AIBotPathScript::LoadChances(ChanceKind kind) {
    const ChanceTexts& texts = kChanceTexts[kind];
    for (const int team : {0, 1}) {
        std::map<int, int>& chances = m_Teams[team].chances[kind].ofPoint;
        // Goes upwards, so a point listed under several chances keeps the lowest: one under both
        // 20 and 50 stays at 20, and the second is reported. A full key looks like
        // "m1_bl_walk_20_1".
        for (int chance = kLowestChance; chance <= texts.highest; ++chance) {
            const std::string name = MakeKey(team, texts.key) + "_" + std::to_string(chance) + "_";
            ForEachValue(name, [&](const std::string& key, const std::string& value) {
                for (const int point : ParseIntList(value)) {
                    // Leaves the rest of this value, but points already entered stay and the next
                    // value is still read.
                    if (!AIBotPathScriptManager::FindPathPoint(point))
                        return ReportUnknown(texts.loader, key, std::to_string(point));
                    if (!chances.emplace(point, chance).second)
                        Report(FormatString("AIBotPathScript::%s() - '%s' -> Index '%d' %s Is Used. ", texts.loader,
                                            key.c_str(), point, texts.used));
                }
            });
        }
    }
}

void AIBotPathScript::LoadGrenadeAttackPoint(int team) {
    const std::string key = MakeKey(team, "grenadeattackpoint");
    // An unknown point ends the list, with those before it kept. A point listed twice is stored
    // twice and so fills two places in the random choice.
    for (const int point : ReadBotNumbers(key)) {
        if (!AIBotPathScriptManager::FindPathPoint(point))
            return ReportUnknown("LoadChanceGrenadChange", key, std::to_string(point));
        m_Teams[team].grenadeAttackPoints.push_back(point);
    }
}

void AIBotPathScript::LoadDefaults(int team) {
    Team& values = m_Teams[team];
    // Sets the chance of points that LoadChances found in no list, from keys like
    // "m1_bl_walk_default". The limits in kChanceTexts aren't applied here.
    for (int kind = 0; kind < kChanceKinds; ++kind)
        values.chances[kind].other = ReadBotNumber(MakeKey(team, kChanceTexts[kind].key) + "_default");
    // The bare key "m1_bl_rifle" holds the chance, while those with a number, as "m1_bl_rifle_1",
    // hold the routes.
    for (int weaponClass = 0; weaponClass < kCommonClass; ++weaponClass)
        values.strategicChances[weaponClass] = ReadBotNumber(MakeKey(team, kWeaponClassNames[weaponClass]));
}
