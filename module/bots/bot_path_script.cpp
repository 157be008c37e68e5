/*
 * Answers the bots' questions about routes, chances and names from tables that the script's
 * loading has filled. AIBotPathScriptManager owns the current script and passes questions about
 * routes on to it, or to an empty stand-by while there is none. Names and their ids are in a
 * registry of their own, which path points use before a script is loaded. The routes are handed
 * out as pointers into the script's tables, so ReloadScript makes earlier ones invalid.
 */
#include "bots/bot_path_script.h"

#include "bots/bot_path_finder.h"
#include "bots/path_points.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

constexpr int kNoId = -1;

struct NameRegistry {
    std::map<int, std::string> names;
    std::map<std::string, int, std::less<>> ids;
};

// Built on first use, so that path points can register names without the manager.
NameRegistry& Names() {
    static NameRegistry object;
    return object;
}

// Unsigned arithmetic lets the hash wrap around. "a" gives 5381 * 33 + 97 = 177670. The cast to
// signed char makes the result the same whether or not char is signed, and -1 is given up for 0
// because it means no id.
int HashName(std::string_view name) {
    std::uint32_t hash = 5381;
    for (const char c : name) hash = hash * 33 + static_cast<std::uint32_t>(static_cast<signed char>(c));
    return hash == static_cast<std::uint32_t>(kNoId) ? 0 : static_cast<int>(hash);
}

const BotRoute* Get(const std::vector<BotRoute>& routes, int index) {
    return index >= 0 && index < std::ssize(routes) ? &routes[static_cast<std::size_t>(index)] : nullptr;
}

bool Contains(const BotRoute& route, int id) { return std::ranges::find(route, id) != route.end(); }

}  // namespace

// The tables of routes.

bool AIBotStrategicType::IsJumpLink(Link points) const {
    // Direction counts: a link from 1 to 2 doesn't answer for 2 to 1.
    return std::ranges::find(m_JumpLinks, points) != m_JumpLinks.end();
}

bool AIBotStrategicType::IsJumpLinkPoint(int point) const {
    return std::ranges::any_of(m_JumpLinks, [=](Link link) { return link.first == point || link.second == point; });
}

const std::vector<BotRoute>& AIBotStrategicType::GetWeaponRoutes(int team, int weaponClass) const {
    static const std::vector<BotRoute> none;
    // The team is checked here because it indexes an array of two; others get an empty list.
    return team == 0 || team == 1 ? m_WeaponRoutes[team].Get(weaponClass) : none;
}

int AIBotStrategicType::CountWeaponRoutes(int team, int weaponClass) const {
    return static_cast<int>(GetWeaponRoutes(team, weaponClass).size());
}

const BotRoute* AIBotStrategicType::GetWeaponRoute(int team, int weaponClass, int index) const {
    if (team != 0 && team != 1) {
        g_pServer->Print(PrintLevel::Error, FormatString("[AIBOT] team index over range : index=%d", team));
        return nullptr;
    }
    // An empty table is only reported; the lookup below then gives null.
    if (m_WeaponRoutes[team].IsEmpty())
        g_pServer->Print(PrintLevel::Error,
                         FormatString("[AIBOT] weapon strategic count is empty : team index = %d", team));
    return Get(GetWeaponRoutes(team, weaponClass), index);
}

int AIBotStrategicType::CountWeaponRoutesThroughArea(int team, int weaponClass, int area) const {
    // Only ids in the route itself are compared. An area that it reaches through a loop isn't
    // found.
    const auto leadsThere = [=](const BotRoute& route) { return Contains(route, area); };
    return static_cast<int>(std::ranges::count_if(GetWeaponRoutes(team, weaponClass), leadsThere));
}

const BotRoute* AIBotStrategicType::GetWeaponRouteThroughArea(int team, int weaponClass, int area, int index) const {
    // The index counts only routes that contain the area, as it is lowered after a match. If
    // routes 0, 2 and 3 match, index 1 gives route 2. CountWeaponRoutesThroughArea tells how many
    // there are.
    for (const BotRoute& route : GetWeaponRoutes(team, weaponClass))
        if (Contains(route, area) && index-- == 0) return &route;
    return nullptr;
}

int AIBotStrategicType::CountAreaPaths(int fromArea, int toArea) const {
    return static_cast<int>(m_AreaPaths.Get({fromArea, toArea}).size());
}

const BotRoute* AIBotStrategicType::GetAreaPath(int fromArea, int toArea, int index) const {
    return Get(m_AreaPaths.Get({fromArea, toArea}), index);
}

const BotRoute* AIBotStrategicType::FindAreaPathWithPoint(int point) const {
    // Goes by the ids of the two areas, then by script order, and takes the first path that has
    // the point.
    for (const auto& [areas, paths] : m_AreaPaths.GetAll())
        for (const BotRoute& path : paths)
            if (Contains(path, point)) return &path;
    return nullptr;
}

const BotRoute* AIBotStrategicType::GetLoop(int id) const {
    const auto found = m_Loops.find(id);
    return found != m_Loops.end() ? &found->second : nullptr;
}

int AIBotStrategicType::CountRandomLoops(int id) const { return static_cast<int>(m_RandomLoops.Get(id).size()); }

const BotRoute* AIBotStrategicType::GetRandomLoop(int id, int index) const { return Get(m_RandomLoops.Get(id), index); }

// Chances.

int AIBotPathScript::GetChance(ChanceKind kind, int team, int point) const {
    // Every team but 1 is read as team 0, so the index can't leave the array.
    const Chances& chances = m_Teams[team == 1].chances[kind];
    const auto found = chances.ofPoint.find(point);
    return found != chances.ofPoint.end() ? found->second : chances.other;
}

int AIBotPathScript::GetWeaponStrategicChance(int team, int weaponClass) const {
    // The common class, 13, is one past the end of strategicChances and gets 0, as do numbers out
    // of range.
    const bool isListed = weaponClass >= 0 && weaponClass < kCommonClass;
    return isListed ? m_Teams[team == 1].strategicChances[weaponClass] : 0;
}

int AIBotPathScript::GetRandomGrenadeAttackPoint(int team) const {
    const std::vector<int>& points = m_Teams[team == 1].grenadeAttackPoints;
    // The empty list is sorted out first, since the remainder by zero is undefined.
    return points.empty() ? -1 : points[static_cast<std::size_t>(Rand()) % points.size()];
}

// The manager.

AIBotPathScriptManager::~AIBotPathScriptManager() { AIBotPathFinder::DeleteInstance(); }

void AIBotPathScriptManager::ReloadScript() {
    // The old script is destroyed here, before the new one loads. Loading only adds to the tables,
    // so it has to start with a fresh object.
    m_pScript = std::make_unique<AIBotPathScript>();
    m_pScript->Load();
    AIBotPathFinder::GetInstance().Load();
}

const AIBotStrategicType& AIBotPathScriptManager::Script() const {
    static const AIBotStrategicType none;
    return m_pScript ? *m_pScript : none;
}

int AIBotPathScriptManager::RegisterName(const std::string& name) {
    if (name.empty()) return kNoId;
    NameRegistry& registry = Names();
    const auto [place, isNew] = registry.ids.emplace(name, HashName(name));
    // A taken id moves the new name on to the next free one: if 177670 belongs to another name, it
    // gets 177671. Ids can thus depend on the order of registration and should not be stored
    // beyond the process.
    if (isNew) {
        std::uint32_t free = static_cast<std::uint32_t>(place->second);
        while (static_cast<int>(free) == kNoId || registry.names.contains(static_cast<int>(free))) ++free;
        place->second = static_cast<int>(free);
        registry.names.emplace(place->second, name);
    }
    return place->second;
}

int AIBotPathScriptManager::GetIdByName(const std::string& name) {
    const auto found = Names().ids.find(name);
    return found != Names().ids.end() ? found->second : kNoId;
}

const std::string* AIBotPathScriptManager::GetNameById(int id) {
    const auto found = Names().names.find(id);
    // Nothing removes names from the registry, so the pointer stays good.
    return found != Names().names.end() ? &found->second : nullptr;
}

AIBotPathPointData* AIBotPathScriptManager::FindPathPoint(int index) {
    return AIBotPathPointMgr::GetInstance().FindPoint(index);
}

const std::map<int, AIBotPathPointData*>& AIBotPathScriptManager::GetPathPointMap() {
    return AIBotPathPointMgr::GetInstance().GetPoints();
}
