// The sample's matches of people and bots, one after the other in one process.
#include "equipment/explosive.h"
#include "host/host_tables.h"
#include "rules/round_mgr.h"
#include "tests/match/match_player.h"
#include "tests/support/allocations.h"

namespace {

// Plays matches with bots in one process and checks that they repeat themselves, leave no memory
// behind, use the bomb sites and go on with incomplete tables or scripts. PlayAnew seeds both
// random sources before the match is ordered and clears what the fixture has gathered afterwards,
// so every run starts alike and its story can be compared with the first.
struct BotMatches : MatchPlayer, testing::WithParamInterface<std::string> {
    std::vector<std::string> PlayAnew(bool loadsWorld) {
        SRand(1);  // the order draws what the bots have
        SeedRandom(1);
        const auto story = PlayToEnd(GetParam(), loadsWorld);
        match.reset();
        description = {};
        log = {};
        leavers = {};
        return story;
    }
};

/// In the world that is there, and in a new one.
TEST_P(BotMatches, GoAgainLikeTheFirst) {
    StartServer(0);
    const std::vector<std::string> first = PlayAnew(true);
    std::size_t bytes = 0;
    for (int played = 1; played < 6; ++played) {
        SCOPED_TRACE(played);
        // Of the matches 1 to 5, only the third loads the world anew; the others use the one that
        // is there.
        ExpectSameStory(PlayAnew(played % 4 == 3), first);
        // Measured after the world was loaded anew, so the matches 4 and 5 together may add no
        // more than 1 KiB.
        if (played == 3) bytes = CountLiveBytes();
    }
    EXPECT_LE(CountLiveBytes(), bytes + 1024);
}
INSTANTIATE_TEST_SUITE_P(Matches, BotMatches, testing::Values("bots-kills", "bots-mixed", "bots-knives", "bots-bomb"),
                         BotMatches::NameOfSample);

/// Over some matches: in most rounds the attackers plant, and now and then the defenders get there in time.
TEST_F(MatchPlayer, BotsPlantAndDefuseInTheFoundry) {
    StartServer(0);
    int rounds = 0, planted = 0, defused = 0;
    for (unsigned played = 1; played <= 12; ++played) {
        Describe("bots-two-sites");
        OrderDescribed();
        // Here the seeds follow the order, and the match's own source gets one too, so each of the
        // twelve plays differently but the same in every run.
        SRand(played);
        SeedRandom(played);
        match->Ground().random.seed(played);
        BombState before = BombState::None;
        bool ran = false;
        for (int frame = 0; frame < 900 * 60 && !match->IsOver(); ++frame) {
            RunFrame();
            const bool runs = g_pRoundMgr->m_bRoundStarted;
            // A round counts when its flag falls: off, on, on, off gives one.
            rounds += ran && !runs;
            ran = runs;
            const BombState now = g_pExplosive ? g_pExplosive->m_nState : BombState::None;
            // Only a change of state counts, so a bomb that lies planted for hundreds of frames is
            // one plant.
            if (now != std::exchange(before, now)) {
                planted += now == BombState::Planted;
                defused += now == BombState::Defused;
            }
        }
        match->End();
        engine.RunFrame(kFrame);
        ForgetMessages();
    }
    EXPECT_GT(rounds, 12);
    // In whole numbers, more than two of five rounds: of 20 rounds, 9 plants are enough (45 > 40)
    // and 8 are not (40 > 40).
    EXPECT_GT(planted * 5, rounds * 2) << rounds;
    EXPECT_GT(defused, 0);
}

// Something that is taken from the bots, either rows of a table or the content of a script, and
// the line that the log must then have exactly once.
struct Lack {
    int table;  ///< has these rows, or 0
    const char* rows;
    const char* emptyFile;
    const char* told;
};
struct IncompleteBots : MatchPlayer, testing::WithParamInterface<Lack> {};

/// One line names what is missing, and the rest is played.
TEST_P(IncompleteBots, PlayAllTheSame) {
    const auto& [table, rows, emptyFile, told] = GetParam();
    // The table or the file is replaced before the server starts, so nothing of the complete one
    // has been read by then.
    if (table != 0) engine.SetTable(table, host::ParseHostTable(rows, "test"));
    if (*emptyFile) WriteFile(emptyFile, "");
    Describe("bots-kills");
    description.room.goal = 10;
    StartServer(0);
    OrderDescribed();
    EXPECT_TRUE(RunToEnd(600)) << LastLines(story);
    EXPECT_EQ(CountLogged(told), 1) << LastLines(log);
}
// The tables keep their header and lack just what the line names: table 90 has a row with id 11
// but none with 31.
constexpr Lack kLacks[] = {
    {89, "level:i weapon_class:i variant:i\n1 -1 0\n", "",
     "Host table 89 doesn't say how bots of level 5 play with weapons of class 3."},
    {90, "level:i weapon_key:i id:i items_0..3:i[] armour_0..1:i characters:i[]\n1 1 11  1 8 10 12  -1 -1  1\n", "",
     "Host table 90 has no bot type 31."},
    {91, "level:i weapon_mode:i bot_type_0..15:i name_id:i\n", "", "Host table 91 is missing, which the match needs"},
    {0, "", "Script/AIBot/BotStateControll.nut.enc", "The scripts lack DecideNextState"},
    {0, "", "Script/AIBot/PathPoints/Arena.nut.enc", "The scripts have no common routes for bots of team 1 on map 26."},
};
INSTANTIATE_TEST_SUITE_P(Matches, IncompleteBots, testing::ValuesIn(kLacks));

}  // namespace
