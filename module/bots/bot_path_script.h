// The routes that bots take over a map, and how they behave on the way, as the map's script has them.
//
// A route leads from one strategic area to the next; area paths, which are lists of path points, join two of them. In
// place of an area a route may name a loop of areas, or a random loop, of which there are several to choose from.
// Areas and loops go by ids, path points by their numbers. A team is 0 or 1.
#pragma once

#include "shell/singleton.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct AIBotPathPointData;

using BotRoute = std::vector<int>;

/// Several routes under one key, in the order of the script.
template <class Key>
class BotRouteTable {
public:
    void Add(const Key& key, BotRoute route) { m_Routes[key].push_back(std::move(route)); }
    bool IsEmpty() const { return m_Routes.empty(); }
    const std::vector<BotRoute>& Get(const Key& key) const {
        static const std::vector<BotRoute> none;
        const auto found = m_Routes.find(key);
        return found != m_Routes.end() ? found->second : none;
    }
    const std::map<Key, std::vector<BotRoute>>& GetAll() const { return m_Routes; }

private:
    std::map<Key, std::vector<BotRoute>> m_Routes;
};

/// Wherever a route is asked for by an index, null means that there is none.
class AIBotStrategicType {
public:
    using Link = std::pair<int, int>;  ///< from, to

    bool IsJumpLink(Link points) const;
    bool IsJumpLinkPoint(int point) const;  ///< either end

    int CountWeaponRoutes(int team, int weaponClass) const;
    const BotRoute* GetWeaponRoute(int team, int weaponClass, int index) const;
    int CountWeaponRoutesThroughArea(int team, int weaponClass, int area) const;
    const BotRoute* GetWeaponRouteThroughArea(int team, int weaponClass, int area, int index) const;

    int CountAreaPaths(int fromArea, int toArea) const;
    const BotRoute* GetAreaPath(int fromArea, int toArea, int index) const;
    const BotRoute* FindAreaPathWithPoint(int point) const;

    bool IsLoop(int id) const { return m_Loops.contains(id); }
    const BotRoute* GetLoop(int id) const;
    bool HasRandomLoop(int id) const { return CountRandomLoops(id) > 0; }
    int CountRandomLoops(int id) const;
    const BotRoute* GetRandomLoop(int id, int index) const;

protected:
    std::vector<Link> m_JumpLinks;
    std::array<BotRouteTable<int>, 2> m_WeaponRoutes;  ///< of each team, by weapon class
    BotRouteTable<Link> m_AreaPaths;
    std::map<int, BotRoute> m_Loops;
    BotRouteTable<int> m_RandomLoops;

private:
    const std::vector<BotRoute>& GetWeaponRoutes(int team, int weaponClass) const;
};

class AIBotPathScript : public AIBotStrategicType {
public:
    static constexpr int kWeaponClasses = 14;
    static constexpr int kCommonClass = 13;  ///< routes that any bot may take

    void Load();  ///< for the current map, into an empty one

    // In percent, at a path point.
    int GetChanceWalk(int team, int point) const { return GetChance(kWalk, team, point); }
    int GetChanceJump(int team, int point) const { return GetChance(kJump, team, point); }
    int GetChanceGrenadChange(int team, int point) const { return GetChance(kGrenadeChange, team, point); }

    /// That a bot keeps to the routes of its weapon class, in percent. The common class has none.
    int GetWeaponStrategicChance(int team, int weaponClass) const;
    int GetRandomGrenadeAttackPoint(int team) const;  ///< -1 for none

private:
    enum ChanceKind { kWalk, kJump, kGrenadeChange, kGrenadeThrow, kChanceKinds };

    struct Chances {
        std::map<int, int> ofPoint;
        int other = 0;  ///< of all points that aren't listed
    };
    struct Team {
        std::array<Chances, kChanceKinds> chances;
        std::array<int, kCommonClass> strategicChances{};
        std::vector<int> grenadeAttackPoints;
    };

    int GetChance(ChanceKind kind, int team, int point) const;

    // The steps of `Load`.
    void InitBotRotation(int mapIndex);
    void LoadScriptPrefix(int mapIndex);
    void LoadLoopStrategicIndex();
    void LoadTeam(int team);
    void LoadRandomLoopStrategicIndex(const std::string& name);
    void LoadJumpLink();
    void LoadPathPointIndex();
    void LoadAreaPaths(int fromArea, int toArea);
    void LoadChances(ChanceKind kind);
    void LoadGrenadeAttackPoint(int team);
    void LoadDefaults(int team);

    int FindArea(const std::string& name) const;  ///< or a loop, of this map only; -1 for none
    void AddArea(int id);
    BotRoute ReadAreas(const char* loader, const std::string& key, const std::string& value);
    BotRoute ReadWeaponRoute(const std::string& key, const std::string& value);
    std::string MakeKey(int team, std::string_view name) const;

    std::string m_strPrefix;  ///< begins the names of all values of the map
    std::vector<int> m_Areas;
    std::array<Team, 2> m_Teams;
};

/// It goes with the end of a bot match. Path points and names outlive it: the level may be played again.
class AIBotPathScriptManager : public CSingleton<AIBotPathScriptManager> {
public:
    ~AIBotPathScriptManager();

    void ReloadScript();  ///< and the ways between the path points
    static AIBotPathScript* GetScript() { return GetInstance().m_pScript.get(); }  ///< null before the first map

    // Names of strategic areas and loops. Their letter case counts.

    static int RegisterName(const std::string& name);  ///< its id, from now on; -1 for an empty one
    static int GetIdByName(const std::string& name);   ///< -1 for an unknown one
    static const std::string* GetNameById(int id);     ///< null for an unknown one

    // Path points of the level.

    static AIBotPathPointData* FindPathPoint(int index);  ///< null for an unknown one
    static const std::map<int, AIBotPathPointData*>& GetPathPointMap();

    // The same questions of the script. There are no routes without one.

    int CountWeaponRoutes(int team, int weaponClass) const { return Script().CountWeaponRoutes(team, weaponClass); }
    const BotRoute* GetWeaponRoute(int team, int weaponClass, int index) const {
        return Script().GetWeaponRoute(team, weaponClass, index);
    }
    int CountWeaponRoutesThroughArea(int team, int weaponClass, int area) const {
        return Script().CountWeaponRoutesThroughArea(team, weaponClass, area);
    }
    const BotRoute* GetWeaponRouteThroughArea(int team, int weaponClass, int area, int index) const {
        return Script().GetWeaponRouteThroughArea(team, weaponClass, area, index);
    }
    int CountAreaPaths(int fromArea, int toArea) const { return Script().CountAreaPaths(fromArea, toArea); }
    const BotRoute* GetAreaPath(int fromArea, int toArea, int index) const {
        return Script().GetAreaPath(fromArea, toArea, index);
    }
    const BotRoute* FindAreaPathWithPoint(int point) const { return Script().FindAreaPathWithPoint(point); }

private:
    const AIBotStrategicType& Script() const;

    std::unique_ptr<AIBotPathScript> m_pScript;
};
