/*
 * Loads the tables of experience and game points from files and from the hosting server's rows and
 * checks that each amount lands in its place. Experience is one long array of words, looked at by
 * number through Word, while game points are named fields. The samples number their amounts by
 * column, so an amount in the wrong place gives itself away. Loads replace the one global table,
 * which is why a result to be compared later is copied first.
 */
#include "data/ep_bute.h"
#include "data/gp_bute.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "shell/globals.h"
#include "tests/support/table_fixture.h"

namespace {

struct Rewards : TableFixture {
    // A failed ASSERT leaves this helper but not the test that called it, so the checks after a
    // failed load still run.
    void Load(const char* file, std::string_view lists, bool (*load)()) {
        WriteTable(file, lists);
        ASSERT_TRUE(load());
    }

    TableServer server = Start();
};

int Word(int index) { return GetEPBute()->m_anWords[static_cast<std::size_t>(index)]; }

/// A row in which each amount is the number of its column.
std::string NumberedRow(int gameType) {
    std::string row = std::to_string(gameType);
    for (int column = 1; column <= 61; ++column) row += " " + std::to_string(column);
    return row + "\n";
}

TEST_F(Rewards, OfExperienceHaveAPlaceForEachGameType) {
    std::string rows;
    for (int gameType = 0; gameType <= 37; ++gameType) rows += NumberedRow(gameType);
    server.SetHostRows("018_experience.txt", rows);
    // Experience from the host needs both tables. The rows set above aren't set again, so this
    // failed load has to leave them usable for the next one.
    EXPECT_FALSE(LoadEPButeTable()) << "the table of kills is missing";
    // Numbers 1 to 54 have places: the bonus of number n is word 97 + n and the penalty is word
    // 152 + n. Rows 0 and 55 must be skipped, or the bonus of 55 would land on word 152 and its
    // penalty on word 207, the first one for ghosts.
    server.SetHostRows("019_kill_experience.txt", "0 1 1\n1 7 -8\n54 5 -6\n55 1 1");
    ASSERT_TRUE(LoadEPButeTable());

    // For words filled from NumberedRow the column is also the amount expected there; for the
    // words of kills it is the amount from the rows above.
    struct Place {
        int word, column;
    };
    const Place places[] = {
        {0, 2},    {4, 6},    {12, 15},  {23, 27},  {33, 37},  {40, 53},              // team match
        {41, 1},   {50, 26},  {64, 53},                                               // team death match
        {65, 1},   {68, 39},  {72, 14},  {86, 42},  {94, 50},  {96, 53},              // death match
        {97, 0},   {98, 7},   {151, 5},  {152, 0},  {153, -8}, {206, -6},             // kills
        {207, 2},  {247, 53}, {248, 4},  {250, 43}, {251, 1},  {252, 54}, {253, 55},  // ghosts, Nano, AI
        {257, 56}, {258, 2},  {259, 4},  {262, 4},  {264, 43}, {265, 2},  {305, 53},  // Nano 3, 14, 21
        {306, 2},  {346, 53}, {347, 57}, {348, 1},  {352, 57}, {353, 4},  {357, 58},  // 23, 29, 30
        {374, 37}, {375, 2},  {391, 55}, {392, 1},  {423, 53}, {424, 60}, {425, 61},  // 35, 36
    };
    for (const Place& place : places) EXPECT_EQ(Word(place.word), place.column) << place.word;
    // The third amount of the section for AI is the 55 that word 253 holds in the list above.
    EXPECT_EQ(GetEPSection(EPSection::AIMatch)[2], 55);
}

TEST_F(Rewards, OfExperienceComeFromTheFirstListOfTheirKind) {
    Load("bf016.ltc",
         "(EPInfoTeamMatch (LevelWin 100) (2ndPlace 1)) (EPInfoTeamMatch (LevelWin 5) (RoundWin 6))"
         "(sEPInfoAIMatch (KillNpc 5) (Killed 6))"
         "(EPInfoBonus (KillBonus 54 7) (KillBonus 55 8) (KillBonus 0 9) (KillBonus 3) (KilledPenalty 1 -2))",
         LoadEPButeTable);
    // Whole arrays are compared, so an amount that slipped in from a refused field shows up as
    // well as a missing one.
    EPBute expected;
    expected.m_anWords[0] = 100;
    expected.m_anWords[253] = 5;
    // Bonus 54 is word 97 + 54 = 151. The bonuses for 55 and 0 and the one without an amount leave
    // no trace.
    expected.m_anWords[151] = 7;
    expected.m_anWords[153] = -2;
    EXPECT_EQ(GetEPBute()->m_anWords, expected.m_anWords);
    for (const char* error : {"no field \"2ndPlace\"", "only the first \"EPInfoTeamMatch\"", "no field \"Killed\"",
                              "\"KillBonus\" can't hold \"8\"", "\"KillBonus\" can't hold \"3\""}) {
        EXPECT_NE(server.errors.find(error), std::string::npos) << error << " is missing in:\n" << server.errors;
    }
}

TEST_F(Rewards, AreSharedUnlessTheirFileHasNone) {
    // Mapping has to be on before the loads, since the load is what shares the table.
    g_pServer->SetTableMappingOn();
    const auto isShared = [&](const char* name) {
        return !host::SharedBlocks(m_Name).Find(std::string(name) + "Mapping").empty();
    };
    Load("bf016.ltc", "(Item (ItemId 1))", LoadEPButeTable);
    // The load itself succeeds here, but a file without reward lists must not leave an empty table
    // for other servers. This has to be checked before the next load shares a real one.
    EXPECT_FALSE(isShared("CEPButeMgr"));
    Load("bf016.ltc", "(EPInfoTeamMatch (LevelWin 100))", LoadEPButeTable);
    Load("bf017.ltc", "(GPInfoTeamMatch (LevelWin 2))", LoadGPButeTable);
    EXPECT_TRUE(isShared("CEPButeMgr"));
    EXPECT_TRUE(isShared("CGPButeMgr"));
}

// Amounts are numbered by their column in the host's rows: 1 to 8 for the common ones, then the
// rate, then 10 to 25 for ghosts.
constexpr std::string_view kGPLists =
    "(GPInfoTeamMatch (LevelPlay 1) (LevelWin 2) (RoundWin 3) (RoundPlay 4) (KillEnemy 5) (LevelLose 6) (RoundLose 7)"
    " (Killed 8)) (GPInfoTeamDeathMatch (LevelPlay 1) (LevelWin 2) (KillEnemy 5) (LevelLose 6) (Killed 8))"
    "(GPInfoDeathMatch (LevelPlay 1) (KillEnemy 5) (Killed 8)) (GPInfoNanoMatch (LevelPlay 1) (KillEnemy 5) (Killed 8))"
    "(GPInfoNano3Match (LevelPlay 1) (KillEnemy 5) (Killed 8)) (GPInfoAIMatch (LevelPlay 1) (KillEnemy 5))"
    "(GPInfoGhostMatch (AcquireGPBLRate 0.5) (LevelPlayGR 10) (LevelPlayBL 11) (LevelWinGR 12) (LevelWinBL 13)"
    " (RoundWinGR 14) (RoundWinBL 15) (RoundPlayGR 16) (RoundPlayBL 17) (KillEnemyGR 18) (KillEnemyBL 19)"
    " (LevelLoseGR 20) (LevelLoseBL 21) (RoundLoseGR 22) (RoundLoseBL 23) (KilledGR 24) (KilledBL 25))";

TEST_F(Rewards, OfGamePointsAreTheSameFromFileAndHost) {
    Load("bf017.ltc", kGPLists, LoadGPButeTable);
    // A copy, because the loads from the host below write to the table that GetGPBute points to.
    const GPBute fromFile = *GetGPBute();
    EXPECT_EQ(fromFile.TeamMatch.Killed, 8);
    EXPECT_EQ(fromFile.GhostMatch.AcquireGPBLRate, 0.5f);
    EXPECT_EQ(fromFile.GhostMatch.GR.LevelWin, 12);
    EXPECT_EQ(fromFile.GhostMatch.BL.RoundLose, 23);
    EXPECT_EQ(fromFile.AIMatch.LevelPlay, 1);

    std::string rows;
    for (const char* name :
         {"TeamMatch", "TeamDeathMatch", "DeathMatch", "NanoMatch", "Nano3Match", "Zeda4Match", "Nano5Match",
          "LightTeamMatch", "CaptainMatch", "KingsMode", "EscapeTeamMatch", "WeaponMaster"}) {
        rows += std::string("GPInfo") + name + " 1 2 3 4 5 6 7 8\n    host_36 36\n";
    }
    // Eight zeros fill the common columns of the ghost row, so that the rate and the amounts 10 to
    // 25 stand in their own columns.
    rows += "GPInfoAIMatch 1\nGPInfoGhostMatch 0 0 0 0 0 0 0 0 0.5 10 11 12 13 14 15 16 17 18 19 20 21 22 23 24 25";
    server.SetHostRows("013_game_points.txt", rows);
    ASSERT_TRUE(LoadGPButeTable());
    // Without the options table the rows of some modes are passed over and their amounts stay 0,
    // while Nano5Match is read regardless.
    EXPECT_EQ(GetGPBute()->Nano3Match.LevelPlay, 0) << "its option is off";
    EXPECT_EQ(GetGPBute()->LightTeamMatch.LevelPlay, 0);
    EXPECT_EQ(GetGPBute()->Nano5Match.KillEnemy, 5);
    EXPECT_FALSE(g_pServer->GetHostTable(kGamePointTable)) << "it isn't needed any more";

    // The load above used the table up, so the same rows are handed over once more, now along with
    // the options.
    server.SetHostRows("013_game_points.txt", rows);
    server->SetTable(kOptionsTable,
                     host::ParseHostTable("name:t value:i\nUSE_TABLEDATA 1\nUSE_AI_MODE 1\nUSE_NANO3_MODE 1\n"
                                          "USE_ZEDA4_MODE 1\nUSE_LIGHT_TEAMMATCH 1",
                                          "options"));
    ASSERT_TRUE(LoadGPButeTable());
    const GPBute& gp = *GetGPBute();
    // The bytes before Zeda4Match must equal those read from the file. The modes from there on are
    // checked by field, as the file's lists have nothing for them.
    EXPECT_EQ(std::memcmp(&gp, &fromFile, offsetof(GPBute, Zeda4Match)), 0);
    EXPECT_EQ(gp.Zeda4Match.Killed, 8);
    EXPECT_EQ(gp.LightTeamMatch.RoundLose, 7);
    EXPECT_EQ(gp.CaptainMatch.LevelLose, 6);
    EXPECT_EQ(gp.EscapeTeamMatch.HostValue36, 36);
    EXPECT_EQ(gp.WeaponMaster.Killed, 8);
}

}  // namespace
