// What bots decide, and what they do then.
#include "bots/aim.h"
#include "bots/jump.h"
#include "bots/strategic_route.h"
#include "equipment/weapon.h"
#include "protocol/fire.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "tests/support/allocations.h"
#include "tests/support/bots_match.h"

#include <set>

namespace {

/// They have their states again, and do what the test's script answers.
struct ThinkingBots : BotsMatch {
    // The base's version starts the match; this one then makes the player in slot 0 hard to kill,
    // wakes the controller of the bot in slot 8 with Init, and gathers what is printed in log. It
    // hides the base's method rather than overriding it, so the call must be made on this class
    // for the states to run.
    void BeginWith(std::string_view objects = {}, int weaponMode = 0, int level = 5) {
        BotsMatch::BeginWith(objects, weaponMode, level);
        At(0).Character().m_nHealth = 30000;
        Bot(8).GetController()->Init();
        engine.onPrint = [this](PrintLevel, std::string_view text) { log += std::string(text) + "\n"; };
    }
    // The handler holds this and writes to log, which dies before the base class is torn down. A
    // print during that teardown would otherwise append to a destroyed string.
    ~ThinkingBots() override { engine.onPrint = {}; }

    // Replaces the global script function that decides for the bots. The body can use event, state
    // and weapon, and answers by setting ::NextState. A failed assertion here ends this helper and
    // not the test that called it.
    static void SetScript(const std::string& body) {
        ASSERT_TRUE(
            RunScriptString("::LastEvent <- -1; function DecideNextState(event, state, weapon) { ::LastEvent = "
                            "event; " +
                            body + " }"));
    }
    // One answer for every event and state. It changes nothing by itself: the bot must ask first,
    // or be forced as in Do.
    static void Answer(int state) { SetScript("::NextState = " + std::to_string(state) + ";"); }
    /// At once, and again whenever it asks.
    void Do(int state) {
        // The answer goes in before the change, so that a decision asked for during or after it
        // leads to the same state and doesn't pull the bot away.
        Answer(state);
        Control().ChangeStateNow(state);
        ASSERT_EQ(State(), state);
    }
    static AIObjectController_Bot& Control() { return *Bot(8).GetController(); }
    static int State() { return Control().GetCurrentStateKind(); }

    /// Areas with their points from 11 on, which no file has ways for, and what the map's script says of them. Bots
    /// have the common routes only.
    void SetMap(std::initializer_list<std::pair<const char*, LTVector>> areas, const std::string& values) {
        // The number is raised before use, so the first area gets 11. Five areas make points 11 to
        // 15, in the order in which they are listed, and the tests' path strings rely on that.
        int index = 10;
        for (const auto& [area, place] : areas) AddPathPoint(++index, place, area);
        // Names of an earlier map go first, or their routes would mix with the new ones. The loop
        // walks over a clone because it deletes from the table itself, and the length check keeps
        // slice from reaching past the end of short names.
        ASSERT_TRUE(
            RunScriptString("foreach (name, value in clone getroottable()) if (name.len() > 6 && "
                            "name.slice(0, 6) == \"arena_\") delete getroottable()[name]; " +
                            values));
        // Points and values must both be in place by now, since the manager builds its routes from
        // them on the reload.
        AIBotPathScriptManager::GetInstance().ReloadScript();
    }

    std::string log;
};

// ---- Routes

TEST_F(ThinkingBots, FollowListsOfAreasAndTheirLoops) {
    BeginWith();
    // A path's name joins two areas, and its list has the points from one to the other, both ends
    // included. Between centre and far it leads over 15, the point whose area has no name.
    const std::string paths = "::arena_home_centre_1 <- \"11, 12\"; ::arena_centre_far_1 <- \"12, 15, 13\"; ";
    SetMap(
        {{"home", {0, 0, 0}}, {"centre", {0, 0, 500}}, {"far", {0, 0, 900}}, {"east", {500, 0, 0}}, {"", {0, 0, 700}}},
        paths);
    struct Case {
        const char* values;
        std::vector<int> points;
    };
    // The values pile up from case to case, as the loop below doesn't clear them: the second loop
    // uses the first one from the case before, and the path from far to east comes last so that it
    // can't change the earlier results. "home, centre, far" joins 11, 12 with 12, 15, 13, and the
    // shared 12 counts once: 11, 12, 15, 13.
    const Case cases[] = {
        {"::arena_gr_common_1 <- \"home, centre, far\";", {11, 12, 15, 13}},
        {"::arena_gr_common_1 <- \"far, home\";", {13, 11}},  // no path between the two
        {"::arena_loop_1 <- \"centre, far, east\"; ::arena_gr_common_1 <- \"home, arena_loop_1\";",
         {11, 12, 15, 13, 14, 12, 15, 13, 14, 12}},
        {"::arena_loop_2 <- \"east, arena_loop_1\"; ::arena_gr_common_1 <- \"home, arena_loop_2\";",
         {11, 14, 12, 15, 13, 14, 12, 15, 13, 14}},
        {"::arena_loop_1 <- \"centre, centre\"; ::arena_gr_common_1 <- \"home, arena_loop_1\";", {11, 12}},
        {"::arena_loop_1 <- \"centre\"; ::arena_gr_common_1 <- \"home, arena_loop_1\";", {11}},
        {"::arena_gr_common_1 <- \"home\";", {}},
        {"::arena_far_east_1 <- \"15, 14\"; ::arena_gr_common_1 <- \"far, east\";", {13, 15, 14}},
    };
    for (const Case& each : cases) {
        ASSERT_TRUE(RunScriptString(each.values));
        AIBotPathScriptManager::GetInstance().ReloadScript();
        StrategicRoute route;
        std::vector<int> points;
        const BotRoute* const areas =
            AIBotPathScriptManager::GetInstance().GetWeaponRoute(1, AIBotPathScript::kCommonClass, 0);
        // Ten points are enough, because a route with a proper loop has no end. A list of one area
        // fails before the first point and leaves the result empty, while a loop that has nowhere
        // else to go ends the route at its point.
        for (bool goesOn = route.Take(areas) && route.Begin(); goesOn && points.size() < 10; goesOn = route.Advance())
            points.push_back(route.m_CurPathIndex);
        EXPECT_EQ(points, each.points) << each.values;
    }

    // A random loop is drawn anew whenever it is through.
    ASSERT_TRUE(
        RunScriptString("::arena_loop_yard_1 <- \"centre, far\"; ::arena_loop_yard_2 <- \"home, east\"; "
                        "::arena_gr_common_1 <- \"far, loop_yard\";"));
    AIBotPathScriptManager::GetInstance().ReloadScript();
    StrategicRoute route;
    std::set<int> points;
    ASSERT_TRUE(route.Take(AIBotPathScriptManager::GetInstance().GetWeaponRoute(1, AIBotPathScript::kCommonClass, 0)));
    ASSERT_TRUE(route.Begin());
    // One yard gives three points (12, 15, 13) and the other two (11, 14), so sixty steps hold
    // about twenty draws or more. That one yard is missed in all of them is next to impossible.
    for (int i = 0; i < 60; ++i) {
        ASSERT_TRUE(route.Advance());
        points.insert(route.m_CurPathIndex);
    }
    EXPECT_EQ(points, (std::set{11, 12, 13, 14, 15}));
}

TEST_F(ThinkingBots, WalkAndJumpAlongTheirRoute) {
    // The two triples are opposite corners: the box reaches from x -400 to 400 and from z 1500 to
    // 2500, and its top is 200 above the ground.
    const char* const ledge = "box -400 0 1500  400 200 2500\n";
    BeginWith(ledge);
    Put(At(0).Character(), {0, 0, 4900});
    Put(Bot(8), {-1000, 0, 0});
    // The points become 11 home, 12 foot, 13 ledge and 14 east. The two jump entries name the
    // links 12 to 13 and 13 to 14, up to the box and down from it; the rest of the way is walked.
    SetMap({{"home", {-500, 0, 0}}, {"foot", {0, 0, 1000}}, {"ledge", {0, 200, 1700}}, {"east", {1000, 0, 1000}}},
           "::arena_foot_ledge_1 <- \"12, 13\"; ::arena_ledge_east_1 <- \"13, 14\"; ::arena_jump_1 <- \"12, 13\"; "
           "::arena_jump_2 <- \"13, 14\"; ::arena_loop_1 <- \"foot, ledge, east\"; "
           "::arena_gr_common_1 <- \"home, arena_loop_1\";");
    Look(Bot(8), {0, 0, -1});
    // The answer is the same for every event, so that somebody seen on the way can't turn the walk
    // into a fight.
    Answer(kBotStateDefaultMove);
    Control().DecideNextState(kBotStateDefaultIdle, kBotRespawned);
    std::vector<int> visited;
    for (int i = 0; i < 200; ++i) {
        Run(0.1f);
        // A point counts as visited within 60 of the bot. It stays that near for several steps of
        // a tenth of a second, so the same point twice in a row is noted once.
        for (const auto& [index, point] : AIBotPathPointMgr::GetInstance().GetPoints())
            if (VectorDistance(point->position, Bot(8).GetPosition()) < 60 &&
                (visited.empty() || visited.back() != index))
                visited.push_back(index);
    }
    // Six points take it once through the loop and into the second round. The check must come
    // before resize, which would fill a shorter list with zeros.
    ASSERT_GE(visited.size(), 6u);
    visited.resize(6);
    EXPECT_EQ(visited, (std::vector{11, 12, 13, 14, 12, 13}));

    // The walk may have been cut off in the middle of a jump, and the check for solid ground
    // further down would then mean nothing.
    RunUntil([] { return Bot(8).GetJump()->IsOnLand(); });
    // Something leads it away: it comes back to the nearest point, and jumps from nowhere else.
    Do(kBotStateStayAttack);
    // From here home is the nearest point, about 1800 away, against 2000 to foot. After half a
    // second it must have covered at least 100 towards it, on its feet.
    Put(Bot(8), {-2000, 0, 1000});
    Do(kBotStateDefaultMove);
    Run(0.5f);
    EXPECT_TRUE(Bot(8).GetJump()->IsOnLand());
    EXPECT_GT(Feet(Bot(8)).x, -1900);
    EXPECT_EQ(log.find("NextPath"), log.npos) << log;
}

TEST_F(ThinkingBots, GiveUpForAWhileWhereNoWayLeads) {
    BeginWith("box -4000 0 -4000  -3000 600 4000\n");
    // Both points lie on top of a block 600 high, and no jump is listed that leads up to them, so
    // a bot on the ground can reach neither.
    SetMap({{"home", {-3500, 600, 0}}, {"far", {-3500, 600, 3000}}},
           "::arena_loop_1 <- \"home, far\"; ::arena_gr_common_1 <- \"far, arena_loop_1\";");
    Put(At(0).Character(), {0, 0, 4900});
    Look(Bot(8), {0, 0, -1});
    const LTVector place = Feet(Bot(8));
    Do(kBotStateDefaultMove);
    Run(5);
    // The search goes on one character behind the first find, so a second message within the five
    // seconds would be found too.
    const std::size_t told = log.find("tpDieCount > 100");
    ASSERT_NE(told, log.npos) << log;
    EXPECT_EQ(log.find("tpDieCount > 100", told + 1), log.npos) << "once";
    EXPECT_LT(VectorDistance(Feet(Bot(8)), place), 10);
    // Now it stands on the block between the two points. It must take up its route again within
    // two seconds and not go on waiting.
    Put(Bot(8), {-3500, 600, 1000});
    Run(2);
    EXPECT_GT(VectorDistance(Feet(Bot(8)), {-3500, 600, 1000}), 500) << "from here it can go on";
}

TEST_F(ThinkingBots, DieBelowTheLevelWhateverTheyDo) {
    BeginWith();
    Do(kBotStateStayGuard);
    // The ground is at height 0, so this is far below it. Guarding on the spot is a state without
    // a walk, and the check has to work there as well.
    Put(Bot(8), {0, -3000, 0});
    Run(0.3f);
    EXPECT_FALSE(Bot(8).IsAlive());
    EXPECT_NE(log.find("NoMoveDie() -> m_tMyTeam"), log.npos);
}

// ---- Decisions

TEST_F(ThinkingBots, AreReadyBeforeTheyAttack) {
    BeginWith();
    Bot(8).SetAttackTarget(At(0).Character().m_hObject);
    Answer(kBotStateMovingAttack);
    // Asked from an idle state, it returns the ready state and keeps the script's answer as
    // pending. That one takes over between 0.1 and 0.8 seconds later, and the pending state is
    // empty again.
    EXPECT_EQ(Control().DecideNextState(kBotStateDefaultIdle, kBotSeesEnemy), kBotStateAttackReady);
    Run(0.1f);
    EXPECT_EQ(State(), kBotStateAttackReady);
    EXPECT_EQ(Control().GetPendingAttackState(), kBotStateMovingAttack);
    Run(0.7f);
    EXPECT_EQ(State(), kBotStateMovingAttack);
    EXPECT_EQ(Control().GetPendingAttackState(), kAIStateNone);
    Answer(kBotStateStayAttack);
    EXPECT_EQ(Control().DecideNextState(kBotStateMovingAttack, kBotSeesEnemy), kBotStateStayAttack) << "it is ready";
    Run(0.1f);
    Do(kBotStateMovingGuard);
    Answer(kBotStateStayAttack);
    EXPECT_EQ(Control().DecideNextState(kBotStateMovingGuard, kBotSeesEnemy), kBotStateStayAttack) << "so is a guard";

    // Without an answer its own proposal counts. What bots can't do changes nothing.
    Do(kBotStateStayGuard);
    // This state isn't one of the bots' own, so the answer is dropped and the guard goes on.
    Answer(kAIStateGuard);
    Control().DecideNextState(kBotStateStayGuard, kBotStateEnded);
    Run(0.1f);
    EXPECT_EQ(State(), kBotStateStayGuard);
    // With the slot deleted and a function that sets nothing, there is no answer at all. The bot
    // then proposes an attack itself, which also has to wait behind the ready state.
    ASSERT_TRUE(RunScriptString("delete ::NextState; function DecideNextState(event, state, weapon) {}"));
    EXPECT_EQ(Control().DecideNextState(kBotStateStayGuard, kBotSeesEnemy), kBotStateAttackReady);
    EXPECT_TRUE(IsAIBotAttackState(Control().GetPendingAttackState()));
    // Scripts made by Answer assign with =, which needs a slot that exists, so the deleted one is
    // put back for whatever runs next.
    ASSERT_TRUE(RunScriptString("::NextState <- 28"));
}

TEST_F(ThinkingBots, BeginEachLifeAnew) {
    BeginWith();
    Bot(8).SetAttackTarget(At(0).Character().m_hObject);
    Do(kBotStateStayAttack);
    // The rest begins just before the death. If it outlived the bot, the check after the respawn
    // would find it unable to fire.
    Control().StartFireRest(60000);
    Answer(kBotStateDefaultIdle);
    DamageStruct{.m_fDamageAmount = 1000}.Send({}, Bot(8).m_hObject, true);
    ASSERT_FALSE(Bot(8).IsAlive());
    // Waits six seconds at most and stops at the first step in which it lives, so that the check
    // sees the new life at its very start.
    for (int i = 0; i < 60 && !Bot(8).IsAlive(); ++i) Run(0.1f);
    ASSERT_TRUE(Bot(8).IsAlive());
    EXPECT_TRUE(Control().IsFireReady());
    Run(0.2f);
    EXPECT_EQ(State(), kBotStateDefaultIdle);
}

TEST_F(ThinkingBots, TakeNoMemoryForWaysAndFights) {
    BeginWith();
    SetMap({{"home", {-500, 0, 0}}, {"east", {1000, 0, 1000}}, {"far", {0, 0, 3000}}},
           "::arena_loop_1 <- \"home, east, far\"; ::arena_gr_common_1 <- \"home, arena_loop_1\";");
    Put(At(0).Character(), {0, 0, -4900});
    Look(Bot(8), {0, 0, 1});
    Do(kBotStateDefaultMove);
    const auto act = [] { Control().Update(); };
    const auto walk = [] { Control().OnPathPointReached(); };
    // These ten rounds go past every point of the loop more than once, so buffers have grown to
    // their size before the counting begins.
    for (int i = 0; i < 10; ++i) Run(0.1f), walk();
    for (int i = 0; i < 10; ++i) EXPECT_EQ(CountAllocations(engine, walk), 0) << i;

    At(0).Character().m_bSuperMode = true;
    Put(At(0).Character(), {0, 0, 0});
    Put(Bot(8), {0, 0, 1000});
    Bot(8).SetAttackTarget(At(0).Character().m_hObject);
    // This counts through the enum and so relies on the attack states having consecutive values. A
    // state put between them is tested as well, one put after the last is not.
    for (int state = kBotStateStayAttack; state <= kBotStateBackDiagonalAttack; ++state) {
        Do(state);
        Run(3);
        for (int i = 0; i < 10; ++i) EXPECT_EQ(CountAllocations(engine, act), 0) << state;
    }
}

// ---- Fights

TEST_F(ThinkingBots, MoveInManyWaysWhileTheyFire) {
    BeginWith();
    CPlayerObj& anna = At(0).Character();
    struct Case {
        int state;
        int nearer, aside;  // how it moves: 1 yes, 0 no, -1 the other way
    };
    const Case cases[] = {
        {kBotStateStayAttack, 0, 0},        {kBotStateRushAttack, 1, 0},         {kBotStateMovingAttack, 0, 1},
        {kBotStateBackMovingAttack, -1, 0}, {kBotStateRushDiagonalAttack, 1, 1}, {kBotStateBackDiagonalAttack, -1, 1},
    };
    for (const Case& each : cases) {
        Put(Bot(8), {0, 0, 2500});
        Look(Bot(8), {0, 0, -1});
        // Assigning a whole new value also sets the members that aren't named back to their
        // defaults, so nothing of the last case's fight stays. Place, clip and health are renewed
        // for the same reason.
        Bot(8).m_Fight = {.m_hTarget = anna.m_hObject};
        Bot(8).GetActiveWeapon()->Reload();
        anna.m_nHealth = 30000;
        ForgetMessages();
        Do(each.state);
        float aside = 0;
        // The largest distance to the side counts, not the last, because the bot may already be on
        // its way back. Nearer is measured at the end: from 2500 to 2300 makes 200, which is above
        // 100 and gives 1.
        for (int i = 0; i < 4; ++i) Run(0.1f), aside = std::max(aside, std::abs(Feet(Bot(8)).x));
        const float nearer = 2500 - Feet(Bot(8)).z;
        EXPECT_EQ(nearer > 100 ? 1 : nearer < -100 ? -1 : 0, each.nearer) << each.state << ": " << nearer;
        EXPECT_EQ(aside > 100, each.aside) << each.state << ": " << aside;
        Run(1);
        EXPECT_GT(At(0).CountHeard(MSG_SC_FIRE), 0u) << each.state;
        EXPECT_EQ(State(), each.state);
        Do(kBotStateStayGuard);
    }
}

TEST_F(ThinkingBots, MakeRoomForOthersOnlyWhereTheyStand) {
    BeginWith();
    AIServerObject_Bot& bot = Bot(8);
    Look(bot, {0, 0, -1});
    bot.SetAttackTarget(At(0).Character().m_hObject);
    Do(kBotStateMovingAttack);
    ASSERT_TRUE(bot.GetCurrentPoint());
    // The last point of its path is where it wants to go. Three blocked steps must leave that as
    // it is while it moves, and the same three give it a path when it stands.
    const LTVector goal = bot.m_Walk.m_Path.points.back();
    for (int i = 0; i < 3; ++i) bot.OnBlocked({0, 0, 1});
    EXPECT_EQ(bot.m_Walk.m_Path.points.back(), goal) << "it would stand there until the end of its attack";
    Do(kBotStateStayAttack);
    ASSERT_FALSE(bot.GetCurrentPoint());
    for (int i = 0; i < 3; ++i) bot.OnBlocked({0, 0, 1});
    EXPECT_TRUE(bot.GetCurrentPoint());
}

TEST_F(ThinkingBots, StayOnTheGroundThatTheyHave) {
    BeginWith("box -100 0 1500  100 600 4000\n");  // a wall to stand on
    // The wall is 200 wide and ends 100 behind the bot, so a longer step to the side or back would
    // take it over the edge. The states that go there must stay within 50 of its place.
    Put(Bot(8), {0, 600, 3900});
    Put(At(0).Character(), {0, 0, 500});
    Bot(8).SetAttackTarget(At(0).Character().m_hObject);
    for (const int state : {kBotStateMovingAttack, kBotStateBackMovingAttack, kBotStateBackDiagonalAttack}) {
        Do(state);
        Run(1);
        EXPECT_LT(VectorDistance(Feet(Bot(8)), {0, 600, 3900}), 50) << state;
    }
}

TEST_F(ThinkingBots, PreferPeopleAndHitWhoStandsStill) {
    BeginWith();
    CPlayerObj& anna = At(0).Character();
    Look(Bot(8), {0, 0, -1});
    // Bots 8 and 9 would otherwise be on one side. In the team of slot 0 the other bot is an
    // enemy, and it stands in the line to her.
    ASSERT_TRUE(g_pRoundMgr->m_TeamTable.AssignTeam(9, GetTeamOfSlotIndex(0), true));
    Put(Bot(9), {0, 0, 400});
    Bot(8).SetAttackTarget(Bot(9).m_hObject);
    Do(kBotStateStayAttack);
    Run(0.1f);
    EXPECT_EQ(Bot(8).GetAttackTarget(), anna.m_hObject) << "whom it sees behind a bot";
    Run(3);
    EXPECT_EQ(Bot(8).m_Fight.m_nAimError, 0);
    // She moves 60 in every tenth of a second, and the bot that had no aim error while she stood
    // must have one again.
    for (int i = 0; i < 30; ++i) Put(anna, {i * 60.0f, 0, 0}), Run(0.1f);
    EXPECT_GT(Bot(8).m_Fight.m_nAimError, 0);
}

TEST_F(ThinkingBots, LookForWhomTheyHaveLost) {
    BeginWith("box -1000 0 -100  1000 400 -50\n");
    CPlayerObj& anna = At(0).Character();
    Look(Bot(8), {0, 0, -1});
    // The answer depends on the event here, so that one script can lead the bot through fighting,
    // tracking and guarding.
    SetScript("::NextState = event == 4 ? 38 : event == 1 ? 36 : 30;");
    Bot(8).SetAttackTarget(anna.m_hObject);
    Control().DecideNextState(kBotStateMovingGuard, kBotSeesEnemy);
    Run(0.3f);
    ASSERT_EQ(State(), kBotStateStayAttack);
    Put(anna, {-800, 0, -600});
    // A fixed seed makes the random choices of the search the same in every run.
    SeedRandom(3);
    std::set<int> states;
    // The states are gathered in each step because the tracking is over again by the time of the
    // checks.
    for (int i = 0; i < 60; ++i) Run(0.1f), states.insert(State());
    EXPECT_TRUE(states.contains(kBotStateMovingTrack));
    EXPECT_LT(Feet(Bot(8)).z, 0) << "round the wall";
    EXPECT_EQ(State(), kBotStateStayAttack) << "it has found her";

    DamageStruct{.m_fDamageAmount = 100000}.Send({}, anna.m_hObject, true);
    Run(0.3f);
    EXPECT_EQ(State(), kBotStateStayGuard) << "nobody looks for the dead";
}

TEST_F(ThinkingBots, RunAtTheirTargetWithAKnife) {
    BeginWith({}, 6, 3);
    CPlayerObj& anna = At(0).Character();
    Look(Bot(8), {0, 0, -1});
    Bot(8).SetAttackTarget(anna.m_hObject);
    Do(kBotStateRushAttack);
    Run(5);
    EXPECT_LT(VectorDistance(Feet(Bot(8)), {0, 0, 0}), 250);
    EXPECT_LT(anna.m_nHealth, 30000);
}

TEST_F(ThinkingBots, FollowTheirTargetOverJumpsWithAKnife) {
    BeginWith("box -400 0 1500  400 200 2500\n", 6, 3);
    SetMap({{"foot", {0, 0, 1000}}, {"ledge", {0, 200, 1700}}},
           "::arena_foot_ledge_1 <- \"11, 12\"; ::arena_jump_1 <- \"11, 12\"; ::arena_gr_common_1 <- \"foot, ledge\";");
    CPlayerObj& anna = At(0).Character();
    Put(anna, {0, 200, 1900});
    Put(Bot(8), {0, 0, 500});
    Bot(8).SetAttackTarget(anna.m_hObject);
    Do(kBotStateTracedAttackByJump);
    // This must come after Do, which puts in a script of its own. Outside the one state it names,
    // the script leaves ::NextState as it was.
    SetScript("if (state == 40) ::NextState = event == 1 ? 36 : 31;");
    Run(3);
    EXPECT_NEAR(Feet(Bot(8)).y, 200, 5);
    EXPECT_EQ(State(), kBotStateStayGuard) << "what the script answers to the end of its way";
}

}  // namespace
