/*
 * Checks three parts of mode setup: the room values an AI game takes from a table, the base form
 * of each nano form, and the timed phase without deaths on one kind of map. Tables are given to
 * the engine as text and read by the rules later, so a test sets them before the call it checks.
 * StartFight comes before anything that touches the room or the round manager.
 */
#include "data/host_tables.h"
#include "data/map_bute.h"
#include "host/host_tables.h"
#include "protocol/match_course.h"
#include "shell/map_kinds.h"
#include "shell/shell_state.h"
#include "tests/rules/round_fixture.h"

namespace {

// Counted from zero, so it selects the second row of the map table, the one with id 2.
constexpr int kMap = 1;

struct ModeSetup : RoundFixture {
    void SetTable(int id, const char* text) { engine.SetTable(id, host::ParseHostTable(text, "table")); }

    /// From now on the world is a map of that kind.
    void PlayOnMap(int kind) {
        SetTable(kOptionsTable, "name:t value:i\nUSE_TABLEDATA 1\n");
        // The indented line belongs to the row above it, so only map 2 gets the kind and map 1
        // keeps the default.
        SetTable(kMapTable,
                 ("id:i unused_1..10:i map_rule_sub_type:i\n1\n2\n  map_rule_sub_type " + std::to_string(kind) + "\n")
                     .c_str());
        SetTable(kSpotWeaponTable, "id:i weapons:i[]\n1\n");
        // A failed ASSERT leaves only this function: the map index then stays as it was and the
        // calling test runs on.
        ASSERT_TRUE(LoadMapButeTable());
        g_pSShell->m_nMapIndex = kMap;
    }
};

TEST_F(ModeSetup, FirstLevelComesFromTheTable) {
    // Level 2 comes first and holds only ones. A lookup that took the first row of the stage,
    // instead of looking for level 1, would give a goal of 1 and not 25.
    SetTable(kAILevelTable,
             "map:i stage:i level:i kill_quota:i base_life:i time_limit:i ai_value_h:i ai_value_i:i revive_wait:i "
             "attack_bonus:f ammo_rate:f\n"
             "1 8 2 1 1 1 1 1 1 1 1\n"
             "1 8 1 25 3 300 0 0 20 0.5 2\n");
    StartFight(kGameTypeAI);
    PlayOnMap(kMapKindRacing);
    RoomInfo& room = *GetRoomInfo();
    room.nDifficulty = kDifficultyHard;
    EXPECT_TRUE(g_pRoundMgr->SetupAIModeRoom());
    EXPECT_EQ(room.nStage, 8);
    EXPECT_EQ(std::tuple(room.nAILevel, room.nGoal, room.nBaseLife, room.fRoundTime, room.fReviveWait),
              std::tuple(1, 25, 3, 300.0f, 20.0f));
    EXPECT_EQ(std::pair(room.fAIAttackBonus, room.fAIAmmoRate), std::pair(0.5f, 2.0f));
    room.nGameType = kGameTypeAI3;
    EXPECT_TRUE(g_pRoundMgr->SetupAIModeRoom());
    // The row still says 25 and 20, so for this game type these two values do not come from it.
    EXPECT_EQ(std::pair(room.nGoal, room.fReviveWait), std::pair(10, 40.0f));
    room.nGameType = kGameTypeTeamMatch;
    EXPECT_FALSE(g_pRoundMgr->SetupAIModeRoom());
}

TEST_F(ModeSetup, NanoFormsHaveABase) {
    // A base may lie above its form (1 gives 2) or below it (3 gives 2), a form may be its own
    // base (16, 21), and 0, 22, 24 and 28 give 0.
    const std::pair<int, int> forms[] = {{0, 0},   {1, 2},  {3, 2},  {5, 4},   {15, 13}, {16, 16},
                                         {21, 21}, {22, 0}, {24, 0}, {27, 25}, {28, 0}};
    for (const auto& [form, base] : forms) EXPECT_EQ(GetNanoBaseForm(form), base) << form;
}

TEST_F(ModeSetup, NobodyDiesInTheLastTimeOfSomeMaps) {
    StartFight(kGameTypeTeamDeathMatch);
    CRoundMgr& rounds = *g_pRoundMgr;
    const HCLIENT client = engine.AddClient(), late = engine.AddClient();
    RoomInfo& room = *GetRoomInfo();
    room.nWinType = kWinByKills;
    room.nGoal = 60;
    rounds.m_nNoDeathState = CRoundMgr::NoDeathState::Running;
    rounds.InitNoDeathTime();
    EXPECT_TRUE(rounds.IsTimedPhaseOver()) << "any other map";
    PlayOnMap(kMapKindNoDeathTime);
    rounds.SendNoDeathNotify(false);
    rounds.InitNoDeathTime();
    EXPECT_FALSE(rounds.m_bNoDeathNoticeSent) << "the next round has its own";
    EXPECT_FALSE(rounds.IsTimedPhaseOver());
    EXPECT_EQ(rounds.m_fNoDeathOffset, 20);

    using Countdown = GAMEPROTO_SC_NODEATH_SPECIALTIME_COUNTDOWN;
    rounds.m_fRoundTimeLeft = 60;
    rounds.StartNoDeathCountdown(false, {});
    // Started twice on purpose: the client must have heard of one countdown only.
    rounds.StartNoDeathCountdown(false, {});
    EXPECT_EQ(HeardOnce<Countdown>(client, MSG_SC_NODEATH_SPECIALTIME_COUNTDOWN).m_fSeconds, 5);
    // The round clock stays at 60 and the countdown value moves instead. At 58 two seconds have
    // passed and the late client is told 5; at 53 seven have passed and he is told 3.
    for (const auto& [elapsed, shown] : {std::pair(2.0f, 5.0f), {7.0f, 3.0f}}) {
        ForgetMessages();
        rounds.m_fNoDeathCountdown = 60 - elapsed;
        rounds.SendNoDeathTimeNotice(late);
        const auto notice = HeardOnce<Countdown>(late, MSG_SC_NODEATH_SPECIALTIME_COUNTDOWN);
        EXPECT_TRUE(notice.m_bLate);
        EXPECT_EQ(notice.m_fSeconds, shown);
    }
    rounds.BeginNoDeathTime();
    // Drops what BeginNoDeathTime has sent, so that only the notice for the late client is
    // counted.
    ForgetMessages();
    rounds.SendNoDeathTimeNotice(late);
    EXPECT_EQ(Heard(late, MSG_SC_NODEATH_SPECIALTIME_START).size(), 1u);
    EXPECT_TRUE(Heard(client, MSG_SC_NODEATH_SPECIALTIME_START).empty());
}

}  // namespace
