// What bots know of a map: the sample's arena, and maps with faults.
#include "bots/bot_path_point.h"
#include "bots/bot_path_script.h"
#include "bots/bot_points.h"
#include "bots/map_info.h"
#include "bots/move_path.h"
#include "bots/path_points.h"
#include "host/server_app.h"
#include "nav/nav_mesh_manager.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "tests/support/match_fixture.h"
#include "tests/support/packed_tables.h"

namespace {

constexpr int kRifle = 3, kSniper = 4;

class BotData : public MatchFixture {
protected:
    // The managers are singletons and would carry this test's points and areas into the next one.
    // The print function writes into m_Log, which is destroyed before the base class, so it has to
    // be taken away here.
    ~BotData() override {
        AIBotPointManagerEx::GetInstance().Clear();
        ABMapInfo::DeleteInstance();
        engine.onPrint = {};
    }

    // Folders and tables must be set before the engine starts, and the map must be ordered before
    // its bot data is loaded. A failed ASSERT leaves just this helper, not the test that called
    // it.
    void StartArena() {
        engine.SetDataFolders({PackedTables(), "sample/worlds", "sample"});
        engine.SetTableFolder("sample/tables");
        engine.onPrint = [this](PrintLevel, std::string_view text) { m_Log += std::string(text) + "\n"; };
        ASSERT_EQ(engine.Start(kGameTypeBotTeamMatch), StartResult::Ok);
        OrderMap();
        LoadBotData();
    }
    void OrderMap() {
        ASSERT_EQ(engine.ReceiveFromServerApp(host::OrderMap(kGameTypeBotTeamMatch, kGameTypeBotTeamMatch)), 0u);
    }
    /// As the rules of bot matches do when a room comes. Its owner tries the map out.
    void LoadBotData() {
        GetRoomInfo()->bStartWithAnyPlayer = true;
        LoadMapNavigation();
        // Cleared after the navigation is loaded, so that the log holds what the bot data itself
        // prints. An empty log then means data without faults.
        m_Log.clear();
        ABMapInfo::GetInstance().Init();
        AIBotPathScriptManager::GetInstance().ReloadScript();
        AIBotPointManagerEx::GetInstance().Load();
    }
    static AIBotPathScript& Script() { return *AIBotPathScriptManager::GetInstance().GetScript(); }
    static int Id(const char* name) { return AIBotPathScriptManager::GetIdByName(name); }

    std::string m_Log;
};

using Points = std::vector<LTVector>;

TEST_F(BotData, OfTheSampleMapIsComplete) {
    StartArena();
    EXPECT_EQ(m_Log, "");

    const BotRoute* const route = Script().GetWeaponRoute(0, kRifle, 0);
    ASSERT_TRUE(route);
    EXPECT_EQ(*route, (BotRoute{Id("home_bl"), Id("loop_yard")}));
    EXPECT_EQ(Script().CountRandomLoops(Id("loop_yard")), 2);
    EXPECT_EQ(*Script().GetLoop(Id("arena_loop_1")), (BotRoute{Id("centre"), Id("east")}));
    EXPECT_EQ(Script().CountWeaponRoutesThroughArea(1, AIBotPathScript::kCommonClass, Id("centre")), 1);
    // The common class has a route through the centre for team 1, the sniper has none of its own
    // there, and the query doesn't fall back to the common one.
    EXPECT_FALSE(Script().GetWeaponRouteThroughArea(1, kSniper, Id("centre"), 0));
    EXPECT_EQ(*Script().GetAreaPath(Id("centre"), Id("east"), 0), (BotRoute{2, 7, 4}));
    EXPECT_EQ(*Script().FindAreaPathWithPoint(7), (BotRoute{2, 7, 4}));
    EXPECT_TRUE(Script().IsJumpLink({2, 7}));
    // Jump links have a direction: the path 2, 7, 4 is jumped from 2 to 7, not back.
    EXPECT_FALSE(Script().IsJumpLink({7, 2}));
    EXPECT_TRUE(Script().IsJumpLinkPoint(7));
    EXPECT_EQ(Script().GetChanceWalk(0, 2), 40);
    EXPECT_EQ(Script().GetChanceWalk(0, 1), 10);
    EXPECT_EQ(Script().GetWeaponStrategicChance(1, kSniper), 80);
    EXPECT_EQ(Script().GetRandomGrenadeAttackPoint(0), 2);
    EXPECT_TRUE(AIBotPathScriptManager::FindPathPoint(7)->ignoreBotRotation);

    const ABMapInfo& info = ABMapInfo::GetInstance();
    // The teams face each other along z, team 0 towards greater values.
    EXPECT_EQ(info.GetTeamArea(0).direction.z, -info.GetTeamArea(1).direction.z);
    EXPECT_GT(info.GetTeamArea(0).direction.z, 0.9f);
    EXPECT_EQ(AIBotPathScriptManager::FindPathPoint(2)->position, (LTVector{0, 140, 0})) << "over the ground";
    EXPECT_EQ(AIBotPathScriptManager::FindPathPoint(6)->position, (LTVector{-1400, 260, 0})) << "on the platform";
    EXPECT_EQ(info.GetForwardArea(0, {0, 140, -1000}), Id("centre"));
    // From z -1000 the centre lies ahead of team 0; from 2800 no area is left in its direction,
    // which gives -1.
    EXPECT_EQ(info.GetForwardArea(0, {0, 140, 2800}), -1);
    // Point 4 is at {1600, 140, 0}, about 200 away. Point 7 at x 800 is more than 700 away.
    EXPECT_EQ(info.FindNearestPathPoint({1500, 0, 100}), 4);
    BotMovePath path;
    ASSERT_TRUE(info.GetFilePath(2, 4, &path));
    // This path runs straight from 2 to 4 and leaves out the jump point 7.
    EXPECT_EQ(path.points, (Points{{0, 140, 0}, {1600, 140, 0}}));
    EXPECT_EQ(path.pointKeys, (std::vector<int>{-1, -1}));
    // The lower 16 bits of this number are 4, so a key cut to 16 bits would find point 4.
    EXPECT_FALSE(info.GetFilePath(2, 65536 + 4, &path)) << "no such point";
    EXPECT_TRUE(info.FindNavPath({0, 90, -2500}, {0, 90, -2300}, &path));
    // The ends were given at height 90, but the path comes back at 140, the height of the points
    // over the ground. Its length is the 200 between z -2500 and -2300.
    EXPECT_EQ(path.points.front().y, 140);
    EXPECT_NEAR(path.length, 200, 1);

    AIBotPointManagerEx& points = AIBotPointManagerEx::GetInstance();
    EXPECT_EQ(points.GetFlagPointCount(), 4);
    AIBotPointFlag& centre = *points.FindFlagPoint(2);
    ASSERT_EQ(centre.coverLinks.size(), 2u);
    EXPECT_EQ(centre.coverLinks[1]->GetPosition(), (LTVector{-1400, 260, 0}));
    ASSERT_TRUE(centre.plantLink) << "the bomb site is there";
    EXPECT_EQ(centre.plantLink->GetPosition().y, 550);
    EXPECT_EQ(centre.GetChance(AIBotPointFlag::kStandByChance), 100);
    EXPECT_EQ(centre.GetChance(AIBotPointFlag::kGrenadeChance), 20);
    EXPECT_EQ(centre.moveTargets, std::vector<int>{4});
    EXPECT_EQ(centre.ChooseAction(1, 4, 69, 9), kBotActionNextStep);
    EXPECT_EQ(points.GetFlagGroup(4), (AIBotPointManagerEx::FlagGroup{{points.FindFlagPoint(3), &centre}}));
    EXPECT_TRUE(points.GetFlagGroup(10).empty());

    Points way;
    EXPECT_TRUE(points.GetFlagRoutePositions(1, 3, way));
    // The route from 1 to 3 leads through 2. It lists the places of 2 and 3.
    EXPECT_EQ(way, (Points{{0, 140, 0}, {0, 140, 2500}})) << "without the start";
    way.clear();
    EXPECT_TRUE(points.GetFlagRoutePositions(2, 4, way));
    // A way by a jump gives all the places of the jump's path, so here the start's own place comes
    // first, unlike in the route above.
    EXPECT_EQ(way, (Points{{0, 140, 0}, {800, 140, 0}, {1600, 140, 0}})) << "by the jump";
}

TEST_F(BotData, IsThereForTheNextMatch) {
    StartArena();
    const int centre = Id("centre");
    const LTVector place = AIBotPathScriptManager::FindPathPoint(6)->position;
    // Takes away what a match built but leaves the world, so the next load meets path points that
    // are already there.
    const auto endMatch = [] {
        AIBotPointManagerEx::GetInstance().Clear();
        ABMapInfo::DeleteInstance();
        AIBotPathScriptManager::DeleteInstance();
    };

    endMatch();  // the next match is in the same world
    LoadBotData();
    EXPECT_EQ(m_Log, "");
    // Path points are set over the ground when loaded. An equal height shows that a second load
    // doesn't lift them again.
    EXPECT_EQ(AIBotPathScriptManager::FindPathPoint(6)->position, place);
    EXPECT_EQ(Script().CountRandomLoops(Id("loop_yard")), 2);
    EXPECT_EQ(ABMapInfo::GetInstance().GetFirstPointOfArea(centre), 2);

    // This time the world ends with the managers still filled. The flag point can still be found,
    // but its path point is gone, so its position is zero, and the search for a near point gives
    // -1.
    engine.EndWorld();
    EXPECT_TRUE(AIBotPathPointMgr::GetInstance().GetPoints().empty());
    EXPECT_EQ(AIBotPointManagerEx::GetInstance().FindFlagPoint(2)->GetPosition(), LTVector{});
    EXPECT_EQ(ABMapInfo::GetInstance().FindNearestPathPoint({}), -1);
    OrderMap();
    LoadBotData();  // the match before was cut off
    EXPECT_EQ(m_Log, "");
    // Nothing was cleared before this load, so links merely added to the old ones would make four.
    EXPECT_EQ(AIBotPointManagerEx::GetInstance().FindFlagPoint(2)->coverLinks.size(), 2u);
    EXPECT_EQ(AIBotPathScriptManager::FindPathPoint(2)->areaId, centre);
}

TEST_F(BotData, WithFaultsIsToldAndLoadedAsFarAsItGoes) {
    StartArena();
    struct Case {
        const char* script;
        const char* report;
    };
    // The cases build on each other: a variable set by one keeps its value for all the later
    // loads, and the checks after the loop see the sum of them. 2147483647 is the greatest int, so
    // a count of groups can't be trusted as the length of a loop.
    const Case cases[] = {
        {"arena_loop_1 <- \"nowhere, centre\"", "LoadLoopStrategicIndex() - 'arena_loop_1' -> Index 'nowhere' Dedit"},
        {"arena_bl_common_1 <- \"centre, loop_none, east\"", "LoadTeam() - 'arena_bl_common_1' -> Index 'loop_none'"},
        {"arena_loop_yard_1 <- \"loop_yard\"", "LoadRandomLoopStrategicIndex() - 'arena_loop_yard_1' -> Index 'loop"},
        {"arena_home_bl_centre_1 <- \"4, 2\"", "'arena_home_bl_centre_1' -> please change Index '4 -> 1'"},
        {"arena_home_bl_centre_1 <- \"1, 99, 2\"", "LoadPathPointIndex() - 'arena_home_bl_centre_1' -> Index '99'"},
        {"arena_bl_walk_50_1 <- \"2\"", "LoadChanceWalk() - 'arena_bl_walk_50_1' -> Index '2' Walk Is Used."},
        {"arena_bl_grenadthrow_5_1 <- \"-1\"", "LoadChanceGrenadThrow() - 'arena_bl_grenadthrow_5_1' -> Index '-1'"},
        {"arena_jump_1 <- \"2\"", ""},
        {"Arena_Flag_Point_Group_BL_A_Count <- 2147483647", ""},
        {"Arena_Flag_Point_Jump_2_4 <- \"2, 4, 2, 4\"", ""},  // through itself
    };
    for (const Case& each : cases) {
        // The leading :: names the script's root table, where the loader finds the variables of
        // the map.
        ASSERT_TRUE(RunScriptString(std::string("::") + each.script));
        LoadBotData();
        // An empty report is found in any log, so the last three cases show here just that loading
        // comes to an end; two of them have their results checked below.
        EXPECT_NE(m_Log.find(each.report), std::string::npos) << each.script << "\n" << m_Log;
    }
    EXPECT_TRUE(Script().IsLoop(Id("arena_loop_1")));
    // One unknown name empties a whole loop, though the loop itself stays known.
    EXPECT_TRUE(Script().GetLoop(Id("arena_loop_1"))->empty());
    // A team's route instead keeps what stands before the unknown name: of "centre, loop_none,
    // east" the centre remains.
    EXPECT_EQ(*Script().GetWeaponRoute(0, AIBotPathScript::kCommonClass, 0), BotRoute{Id("centre")});
    EXPECT_EQ(Script().GetChanceWalk(0, 2), 40) << "the first chance counts";
    EXPECT_EQ(Script().GetChanceGrenadChange(0, 2), 5);
    // A jump needs two points; a list with one makes no link.
    EXPECT_FALSE(Script().IsJumpLinkPoint(2));
    Points way;
    EXPECT_TRUE(AIBotPointManagerEx::GetInstance().GetFlagRoutePositions(2, 4, way));
    EXPECT_EQ(way.size(), 7u) << "the jumps from 2 to 4 and back, each once";

    GetRoomInfo()->bStartWithAnyPlayer = false;
    m_Log.clear();
    // The faulty variables are still set, so the silence comes from the room's setting alone.
    AIBotPathScriptManager::GetInstance().ReloadScript();
    EXPECT_EQ(m_Log, "") << "only for those who try a map out";
}

TEST_F(BotData, LooksForFlagPointsThatCanBeSeen) {
    StartArena();
    AIBotPointManagerEx& points = AIBotPointManagerEx::GetInstance();
    AIBotPointFlag& centre = *points.FindFlagPoint(2);
    // Flag point 2 stands at {0, 140, 0}, 300 away along x and 55 higher.
    EXPECT_EQ(points.FindNearestFlagPoint({300, 85, 0}), &centre);
    // Jump points count in this search: 7 at x 800 is 300 away, the centre 500.
    EXPECT_EQ(points.FindNearestPoint({500, 85, 0}), points.FindJumpPoint(7));
    // A hidden point is found from 45 below but not from 55 below; then the search goes on to
    // point 4, although it is much farther away.
    centre.isHidden = true;
    EXPECT_EQ(points.FindNearestFlagPoint({300, 95, 0}), &centre) << "45 higher";
    EXPECT_EQ(points.FindNearestFlagPoint({300, 85, 0}), points.FindFlagPoint(4)) << "55 higher";
    // Too far from all of them, so the result is null and must be checked by the caller.
    EXPECT_FALSE(points.FindNearestFlagPoint({200'000, 0, 0}));
}

TEST(BotFlagPoint, ChoosesBySharesAndTargets) {
    AIBotPointFlag point(1);
    // With shares of zero their sum is 0, and a roll equal to the sum still moves. A roll of 1 is
    // above it and gives the special zone.
    EXPECT_EQ(point.ChooseAction(0, 0, 0, 9), kBotActionMove) << "without any shares";
    EXPECT_EQ(point.ChooseAction(0, 0, 1, 9), kBotActionSpecialZone);
    // Shares are set for team 1 in phase 2 alone; the last two cases ask for another team and
    // another phase and find none.
    for (int column = 0; column < AIBotPointFlag::kColumns; ++column) point.SetPhaseChance(1, 2, column, 20);
    point.SetPhaseChance(1, 2, 0, 101);  // no share: it stays 20
    point.moveTargets = {5};
    struct Case {
        int team, phase, roll, candidate, action;
    };
    // Shares of 20 are added up one after another: below 20 the bot stands by, below 40 it takes
    // the special zone, below 60 the next step, and up to and including 80 it moves. Above the sum
    // it is the special zone again. A candidate among the move targets turns a roll within the sum
    // into a move, so 19 with candidate 5 moves, but without shares for the team or phase the
    // target doesn't help.
    for (const Case& each : {Case{1, 2, 19, 9, kBotActionStandBy},
                             {1, 2, 20, 9, kBotActionSpecialZone},
                             {1, 2, 40, 9, kBotActionNextStep},
                             {1, 2, 60, 9, kBotActionMove},
                             {1, 2, 80, 9, kBotActionMove},
                             {1, 2, 81, 9, kBotActionSpecialZone},
                             {1, 2, 19, 5, kBotActionMove},
                             {1, 2, 80, 5, kBotActionMove},
                             {2, 2, 19, 5, kBotActionSpecialZone},
                             {1, 5, 19, 5, kBotActionSpecialZone}})
        EXPECT_EQ(point.ChooseAction(each.team, each.phase, each.roll, each.candidate), each.action)
            << each.team << " " << each.phase << " " << each.roll << " " << each.candidate;
}

}  // namespace
