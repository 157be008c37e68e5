/*
 * Checks the two books of a match, experience and game points: what one event pays in each game
 * type, and what is left when a round is committed or discarded. A test starts a fight, gives the
 * engine its table, loads it and then posts events for user 7. The room's game type and win type
 * are read at each event, so many cases only switch them and go on with the same book, comparing
 * what each event adds. The log tests work in a folder of their own, since the log has a relative
 * path.
 */
#include "data/ep_bute.h"
#include "data/gp_bute.h"
#include "data/host_tables.h"
#include "data/map_bute.h"
#include "host/host_tables.h"
#include "rules/ep_mgr.h"
#include "shell/shell_state.h"
#include "tests/rules/round_fixture.h"
#include "tests/support/read_file.h"
#include "tests/support/sample_tables.h"

#include <unistd.h>
#include <filesystem>
#include <fstream>

namespace {

constexpr int kUser = 7;

class RewardBooks : public RoundFixture {
protected:
    void SetRows(const char* sampleFile, const std::string& rows) {
        // The number at the start of the file name is the id of the table. stoi reads it as
        // decimal and stops at the underscore, so "018_experience.txt" gives 18.
        engine.SetTable(std::stoi(sampleFile), MakeTable(m_Root / "sample/tables" / sampleFile, rows));
    }
    void Start(int gameType, int players) {
        StartFight(gameType);
        engine.SetTable(kOptionsTable,
                        host::ParseHostTable("name:t value:i\nUSE_TABLEDATA 1\nUSE_NANO3_MODE 1\nUSE_ZEDA4_MODE 1\n"
                                             "USE_LIGHT_TEAMMATCH 1\n",
                                             "options"));
        // The number of players matters because level rewards are paid by how full the room is.
        for (int slot = 0; slot < players; ++slot) Add(static_cast<std::uint8_t>(slot), 0);
        g_pRoundMgr->m_EPMgr.RegisterUser(kUser);
        g_pRoundMgr->m_GPAwardTable.RegisterUser(kUser);
    }
    // User 7 is registered first, so his record stays at the front when others are added later.
    static EPUserRecord& EP() { return g_pRoundMgr->m_EPMgr.m_Records.front(); }

    /// What one event adds to the round.
    static int Earn(int event, int value = 0, unsigned index = 0) {
        // The round total is never reset between two events, so the difference is what counts.
        const int before = EP().m_nRoundEP;
        g_pRoundMgr->m_EPMgr.CalcEventEP(kUser, event, value, index);
        return EP().m_nRoundEP - before;
    }

    // Taken when the fixture is built, before a log test changes the current folder. The sample
    // tables are found through it from anywhere.
    const std::filesystem::path m_Root = std::filesystem::current_path();
};

/// In each row of the table an amount is the number of its column.
class Experience : public RewardBooks {
protected:
    // The fight and the options come first, then the tables, and loading comes last because it
    // reads what the engine holds by then.
    void Start(int gameType, int players = kMaxPlayers) {
        RewardBooks::Start(gameType, players);
        std::string rows;
        for (int type = 1; type <= 36; ++type) {
            rows += std::to_string(type);
            for (int column = 1; column <= 61; ++column) rows += " " + std::to_string(column);
            // Named values replace two columns for this game type, since the column numbers would
            // be too small to show how a level reward is shared.
            rows += type == kGameTypeLightTeamMatch ? "\n    level_win 100\n    level_lose -10\n" : "\n";
        }
        SetRows("018_experience.txt", rows);
        // Index 54 adds 500 to a kill and takes 600 for a death. Any other index has no row and
        // changes nothing.
        SetRows("019_kill_experience.txt", "54 500 -600\n");
        ASSERT_TRUE(LoadEPButeTable());
    }
};

TEST_F(Experience, IsPaidByTheRulesOfTheGameType) {
    Start(kGameTypeTeamMatch);
    constexpr int kTypes[] = {kGameTypeSpy, kGameTypeTeamDeathMatch, kGameTypeWeaponMaster, kGameTypeTagging,
                              kGameTypeEscapeTeamMatch};
    // The amounts stand in the order of kTypes.
    struct Row {
        int event;
        std::array<int, 5> ep;
    };
    // An amount tells which column was read, or which multiple of it: event 3 pays 37 in four of
    // the game types and 74, twice that, in the weapon master.
    const Row rows[] = {
        {0, {2, 0, 0, 2, 2}},       {1, {40, 0, 0, 40, 40}},    {2, {0, 1, 1, 0, 0}},       {3, {37, 37, 74, 37, 37}},
        {4, {0, 38, 76, 0, 0}},     {5, {0, 0, 78, 0, 0}},      {6, {0, 0, 42, 0, 0}},      {7, {3, 2, 0, 3, 3}},
        {8, {41, 40, 0, 41, 41}},   {9, {4, 0, 0, 4, 4}},       {10, {5, 0, 0, 5, 0}},      {11, {6, 6, 6, 6, 6}},
        {12, {7, 0, 7, 0, 0}},      {13, {8, 0, 8, 0, 0}},      {18, {13, 0, 0, 0, 0}},     {19, {0, 0, 14, 0, 0}},
        {20, {43, 43, 43, 43, 43}}, {21, {0, 0, 44, 0, 0}},     {23, {0, 0, 46, 0, 0}},     {24, {18, 18, 18, 18, 18}},
        {25, {19, 19, 19, 0, 0}},   {26, {20, 20, 20, 0, 0}},   {31, {25, 0, 0, 0, 0}},     {32, {0, 26, 26, 0, 0}},
        {33, {47, 47, 47, 0, 0}},   {36, {0, 0, 50, 0, 0}},     {37, {27, 27, 27, 0, 0}},   {39, {29, 29, 29, 0, 0}},
        {40, {0, 0, 0, 0, 0}},      {43, {15, 15, 15, 15, 15}}, {45, {17, 17, 17, 17, 17}}, {46, {30, 30, 30, 30, 0}},
        {47, {31, 31, 31, 31, 31}}, {48, {32, 0, 0, 32, 0}},    {49, {33, 0, 0, 33, 0}},    {51, {35, 0, 0, 0, 0}},
        {52, {36, 36, 36, 36, 36}}, {53, {51, 51, 51, 51, 51}}, {54, {52, 52, 0, 52, 52}},  {55, {53, 53, 53, 0, 0}},
        {58, {0, 0, 0, 0, 55}},     {59, {0, 0, 0, 0, 0}},      {60, {0, 0, 0, 0, 0}},      {61, {0, 0, 0, 58, 0}},
        {62, {0, 0, 0, 59, 0}},
    };
    for (const Row& row : rows) {
        for (std::size_t i = 0; i < std::size(kTypes); ++i) {
            GetRoomInfo()->nGameType = kTypes[i];
            // The value 10 only matters for events that depend on it, such as those for a place.
            EXPECT_EQ(Earn(row.event, 10), row.ep[i]) << "event " << row.event << ", game type " << kTypes[i];
        }
    }
}

TEST_F(Experience, KnowsPlacesBonusesAndScores) {
    Start(kGameTypeTeamMatch, 5);
    // The factor for a weighted kill: game type 12 pays 3 * 506 with it.
    GetRoomInfo()->tNano.nHeroPoints = 3;
    struct Case {
        int gameType, event, value;
        unsigned index;
        int ep;
        int winType = 0;
    };
    // Kills add the amount for the index to the column, so 6 + 500 makes 506. Level rewards are
    // shared by players: 100 * 5 / 16 is 31.25 and pays 31, and -10 pays -3. A score of 120 pays
    // 2, but 9000 pays 50 and not the 150 of the same rate.
    const Case cases[] = {
        {1, kEPFirstPlace, 9, 0, 2},
        {1, kEPFirstPlace, 16, 0, 7 * 37},
        {1, kEPFirstPlace, 17, 0, 2},
        {2, kEPSecondPlace, 9, 0, 0},
        {4, kEPFirstPlace, 6, 0, 0},
        {4, kEPThirdPlace, 7, 0, 39},
        {4, kEPFirstPlace, 17, 0, 0},
        {21, kEPLevelWin, 0, 0, 31},  // five of sixteen players
        {21, kEPLevelLose, 0, 0, -3},
        {1, kEPKillEnemy, 0, 54, 506},
        {1, kEPKillEnemy, 0, 55, 6},
        {1, kEPKilled, 0, 54, 43 - 600},
        {5, kEPWeightedKill, 0, 0, 0},
        {12, kEPWeightedKill, 0, 54, 3 * 506},
        {14, kEPKillEnemy, 0, 54, 501},
        {18, kEPKillEnemy, 3, 0, 3},
        {23, kEPModeScore, 399, 0, 57},
        {29, kEPModeScore, 120, 0, 2},
        {29, kEPModeScore, 9000, 0, 50},
        {29, kEPKillEnemy, 0, 54, 0},
        {29, kEPFirstPlace, 12, 0, 37},
        {29, kEPSecondPlace, 12, 0, 3 * 38},
        {6, kEPLevelPlay, 0, 0, 0, kWinByRounds},
        {6, kEPLevelPlay, 0, 0, 1, kWinByKills},
        {16, kEPHeadShot, 0, 0, 18, kWinGhostVariant11},
        {16, kEPHeadShot, 0, 0, 0, kWinGhostVariant12},
        {17, kEPKillEnemy, 0, 0, 6, kWinGhostVariant12},
        {16, kEPKillEnemy, 0, 0, 0, kWinByRounds},
        {19, kEPKillEnemy, 0, 0, 0},
        {27, kEPKillEnemy, 0, 0, 0},
    };
    for (const Case& c : cases) {
        // Both types are set for each case, so no case depends on the one before it.
        GetRoomInfo()->nGameType = c.gameType;
        GetRoomInfo()->nWinType = c.winType;
        // c has to be a reference into the array, or this subtraction would not give the number of
        // the case.
        EXPECT_EQ(Earn(c.event, c.value, c.index), c.ep) << "case " << &c - cases;
    }
}

TEST_F(Experience, OfTheMatchIsNotBasic) {
    Start(kGameTypeTeamMatch);
    // These events pay for the match itself, so they raise the round and running totals but not
    // the basic one.
    for (const int event : {0, 1, 7, 8, 52}) Earn(event);
    EXPECT_EQ(EP().m_nBasicEP, 0);
    EXPECT_EQ(EP().m_nRunningEP, EP().m_nRoundEP);
    Earn(kEPHeadShot);
    EXPECT_EQ(EP().m_nBasicEP, 18);
    GetRoomInfo()->nGameType = kGameTypeTagging;
    Earn(kEPRoundWin);
    Earn(kEPMVP);
    // Two events were posted but only a single column's 36 has become basic, so one of them still
    // counts for the match alone.
    EXPECT_EQ(EP().m_nBasicEP, 18 + 36);
}

TEST_F(Experience, AgainstMonstersIsSharedByAllForALevel) {
    Start(kGameTypeAI);
    CEPMgr& book = g_pRoundMgr->m_EPMgr;
    book.RegisterUser(8);
    // User -1 stands for everybody who is registered, so both records get the 54, and the 2 of the
    // next line.
    book.CalcEventEP(-1, kEPAILevelClear);
    book.CalcEventEP(-1, kEPLevelWin);
    book.CalcEventEP(8, kEPKilled);
    book.CalcEventEP(8, kEPKillEnemy);
    // User 99 is not registered. The event still counts as a level played, though it pays nobody.
    book.CalcEventEP(99, kEPLevelPlay);
    EXPECT_EQ(book.m_Records[0].m_nBasicEP, 54 + 2);
    // His death pays 43 in this mode and his kill adds nothing to the basic points.
    EXPECT_EQ(book.m_Records[1].m_nBasicEP, 54 + 2 + 43);
    EXPECT_EQ(book.m_nLevelPlays, 1);
}

TEST_F(RewardBooks, ShortRoundsGiveFewerPoints) {
    StartFight(kGameTypeTeamMatch);
    // The points are changed in place, so the lambda works on its own copy and returns it. The
    // results fit a limit of 15 seconds: 30 * 10 / 15 is 20, while 20 seconds pay in full. Losses
    // are never made smaller.
    const auto scaled = [](float seconds, int points) {
        g_pRoundMgr->m_fRoundPlayTime = seconds;
        ScaleByRoundLimit(points);
        return points;
    };
    EXPECT_EQ(scaled(10, 30), 20);
    EXPECT_EQ(scaled(20, 30), 30);
    EXPECT_EQ(scaled(10, -30), -30);
    GetRoomInfo()->nGameType = kGameTypeDeathMatch;
    EXPECT_EQ(scaled(10, 30), 30);
}

TEST_F(RewardBooks, CommitOrDiscardARound) {
    Start(kGameTypeTeamMatch, 0);
    CEPMgr& book = g_pRoundMgr->m_EPMgr;
    book.RestoreUserEP(kUser, 100, 100);
    // The round and running totals are raised together, as a real event does it; they must agree
    // for a later discard to come out right.
    EP().m_nRoundEP = 30;
    EP().m_nRunningEP += 30;
    book.CommitRoundEP();
    EXPECT_EQ(book.GetCommittedEP(kUser), 130);
    book.BeginRound();
    // Nobody has earned anything yet in the new round, so there is no user to name.
    EXPECT_EQ(book.GetLastRoundEarner(), -1);
    EP().m_nRoundEP = 20;
    EP().m_nRunningEP += 20;
    EXPECT_EQ(book.GetLastRoundEarner(), kUser);
    book.ApplyRoundMVP(kUser);
    // 130 + 20 are 150 before the bonus. The bonus is the round's 20 again, plus 1 and less 16,
    // which makes 155.
    EXPECT_EQ(EP().m_nRunningEP, 150 + 20 + 1 - 16);
    book.DiscardRoundEP();
    EXPECT_EQ(EP().m_nRunningEP, 130);
    EP().m_nRoundEP = 40;
    book.ApplyRoundMVP(kUser);
    // From here the running total is the base that a discard goes back to. The bonus of 40 + 1 -
    // 16 was given before, so it stays and 155 remain.
    book.BeginRound();
    book.DiscardRoundEP();
    EXPECT_EQ(EP().m_nRunningEP, 130 + 40 + 1 - 16) << "a draw takes nothing of what the rounds before have paid";
    book.RegisterUser(98);
    EP().m_nRoundEP = 20;
    book.m_Records.back().m_nRoundEP = 5;
    EXPECT_EQ(book.GetLastRoundEarner(), kUser) << "who has most, not who came last";
    EXPECT_EQ(book.GetCommittedEP(99), 0);
    EP().m_nCommittedEP = -5;
    // A negative total is reported as nothing, though the record keeps it.
    EXPECT_EQ(book.GetCommittedEP(kUser), 0);
}

/// In a place of its own, with a folder for the log.
struct RewardLog : RewardBooks {
    void SetUp() override {
        std::filesystem::create_directories(m_Place / "RURud");
        std::filesystem::current_path(m_Place);
    }
    void TearDown() override {
        // The folder has to be left before it is removed.
        std::filesystem::current_path(m_Root);
        std::filesystem::remove_all(m_Place);
    }
    static std::string Read() { return ReadFile("RURud/EPLog.txt"); }
    // The process number keeps test programs that run at the same time out of each other's log.
    const std::filesystem::path m_Place =
        std::filesystem::temp_directory_path() / ("reward-log-" + std::to_string(getpid()));
};

TEST_F(RewardLog, TellsOfShortRoundsAndFinalPoints) {
    Start(kGameTypeTeamMatch, 0);
    CEPMgr& book = g_pRoundMgr->m_EPMgr;
    // Fields that are not named here go back to their defaults.
    EP() = {.m_nUserNumber = kUser, .m_nRoundEP = 30, .m_nRunningEP = 100, .m_nBasicEP = -4};
    g_pRoundMgr->m_fRoundPlayTime = 15;
    book.CheckAbusingRoundEnd();
    EXPECT_EQ(Read(), "") << "long enough";
    g_pRoundMgr->m_fRoundPlayTime = 7.5f;
    book.CheckAbusingRoundEnd();
    // 7.5 is half of the 15 seconds that were long enough above, so half of the 30 is taken, and
    // the running total falls by the same 15.
    EXPECT_EQ(EP().m_nRoundEP, 15);
    EXPECT_EQ(EP().m_nRunningEP, 85);
    EXPECT_NE(Read().find(") +++ \n+++ CEPMgr::CheckAbusingRoundEnd() : USERID : 7 ,iOriginalEPTotal : 100 "
                          ",iEPThisRound : 15 ,iTempEPTotal : 85 +++ \n"),
              std::string::npos)
        << Read();

    // Without a map there is no rate: the total is returned unchanged and no line for the user is
    // written.
    g_pSShell->m_nMapIndex = -1;
    EXPECT_EQ(book.LogUserEP(kUser), 85);
    EXPECT_EQ(Read().find("User :"), std::string::npos);
    SetRows("001_maps.txt", "1\n    ep_rate 1.15\n");
    SetRows("002_spot_weapon_groups.txt", "1\n");
    ASSERT_TRUE(LoadMapButeTable());
    g_pSShell->m_nMapIndex = 0;
    EP().m_nRunningEP = 300;
    // The float nearest to 1.15 lies just below it, so 300 times the rate is just under 345 and is
    // cut to 344. Rounding, or a product kept in single precision, would give 345.
    EXPECT_EQ(book.LogUserEP(kUser), 344);
    EXPECT_NE(Read().find("User : 7, Total Basic EP 300, Rate : 1.150000, Final EP 344\n"), std::string::npos);
    // The record holds -4, and a negative amount is reported as 0.
    EXPECT_EQ(book.GetUserBasicEP(kUser), 0);
    book.RestoreUserEP(kUser, 344, 0);
    // The rate is already in these points. Applied a second time it would make 395.
    EXPECT_EQ(book.LogUserEP(kUser), 344) << "on the server on which the match goes on";
}

TEST_F(RewardBooks, PayGamePointsByTheRulesOfTheGameType) {
    Start(kGameTypeTeamMatch, 5);
    GetRoomInfo()->tNano.nHeroPoints = 2;
    std::string rows;
    for (const char* name :
         {"TeamMatch", "TeamDeathMatch", "DeathMatch", "NanoMatch", "Nano3Match", "Zeda4Match", "Nano5Match",
          "LightTeamMatch", "CaptainMatch", "KingsMode", "EscapeTeamMatch", "WeaponMaster"})
        rows += std::string("GPInfo") + name + " 1 102 3 4 5 6 7 8\n    host_36 36\n";
    // An amount is again the number of its column, apart from the zeros, the rate of 0.5 and the
    // two level wins of 160 and 80. Five of sixteen players turn those into 50 for team 1 and 25
    // for team 0.
    rows += "GPInfoGhostMatch 0 0 0 0 0 0 0 0 0.5 10 11 160 80 14 15 16 17 18 19 20 21 22 23 24 25\n";
    SetRows("013_game_points.txt", rows);
    ASSERT_TRUE(LoadGPButeTable());
    EXPECT_EQ(GetAcquireGPBLRate(), 0.5f);
    struct Case {
        int gameType, kind, gp;
        int value = 0;
        std::uint8_t team = kNoTeam;
        int winType = 0;
    };
    // Here 102 * 5 / 16 is 31.875 and pays 32, so shares are rounded and not cut as for
    // experience. In game type 2 a round win pays nothing at 59 and in full at 60. Without a team
    // the ghost match pays nothing.
    const Case cases[] = {
        {1, kGPLevelWin, 32},  // five of sixteen players, rounded
        {30, kGPKillEnemy, 5},
        {21, kGPLevelPlay, 1},
        {23, kGPKilled, 8},
        {2, kGPRoundWin, 0, 59},
        {2, kGPRoundWin, 102, 60},
        {2, kGPRoundLose, 6, 60},
        {2, kGPLevelWin, 0},
        {6, kGPRoundWin, 102, 60, kNoTeam, kWinByKills},
        {3, kGPLevelWin, 50, 0, 1},
        {3, kGPLevelWin, 25, 0, 0},
        {3, kGPLevelPlay, 10, 0, 1},
        {3, kGPLevelWin, 0},
        {16, kGPKilled, 24, 0, 1, kWinGhostVariant11},
        {16, kGPKilled, 8, 0, 1, kWinGhostVariant12},
        {5, kGPWeightedKill, 0},
        {12, kGPWeightedKill, 10},
        {14, kGPKillEnemy, 7, 7},
        {18, kGPKillEnemy, 15, 2},
        {18, kGPKillEnemy, 0, -1},
        {33, kGPKillEnemy, 5},
        {35, kGPEscapeBonus, 36},
        {36, kGPRoundWin, 0, 60},
        {11, kGPKillEnemy, 0},
        {22, kGPKillEnemy, 0},
    };
    int total = 0;
    for (const Case& c : cases) {
        GetRoomInfo()->nGameType = c.gameType;
        GetRoomInfo()->nWinType = c.winType;
        EXPECT_EQ(GetGPAward(kUser, c.kind, c.team, c.value), c.gp) << "case " << &c - cases;
        // The expected amounts are added up, so the book is checked as well: each award must have
        // been entered exactly once.
        total += c.gp;
    }
    GPAwardTable& book = g_pRoundMgr->m_GPAwardTable;
    EXPECT_EQ(book.Get(kUser), total);
    book.CommitRoundGP();
    GetRoomInfo()->nGameType = kGameTypeDeathMatch;
    total += GetGPAward(kUser, kGPLevelPlay);  // between the rounds, which no draw takes back
    book.BeginRound();
    // The only award inside the new round, and the only one that the discard may take away.
    GetGPAward(kUser, kGPKillEnemy);
    book.DiscardRoundGP();
    EXPECT_EQ(book.Get(kUser), total);
    EXPECT_EQ(book.GetCommittedGP(kUser), total);
    // Nobody with this number is registered, so nothing is paid.
    EXPECT_EQ(GetGPAward(99, kGPKillEnemy), 0);
}

}  // namespace
