// Whole matches of the team modes, with people who come and go.
#include "equipment/weapon.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "tests/match/match_player.h"

namespace {

// Plays whole matches while players leave, return, are thrown out and join late, then tests single
// situations: a bomb defused by the other side, a dropped bomb taken up again, the purchase of a
// grenade, and an escape in a world that is already loaded. The tests order a match through
// MatchPlayer, let its time run, and judge it by the story told and by the shared round manager
// and characters.
struct TeamModes : MatchPlayer, testing::WithParamInterface<int> {};

TEST_P(TeamModes, GoOnWhoeverComesAndGoes) {
    const Kind kind{.gameType = GetParam(), .rounds = 2};
    Begin(kind, 12);
    for (int played = 0; played < 4; ++played) {
        SCOPED_TRACE(played);
        Run(9 + static_cast<float>(played));  // into another phase each time
        Player(0).Leave();
        // He doesn't come back, and player 3 is thrown out below, so neither is among those who
        // must have stayed.
        Player(6).Leave();
        Run(4);
        EXPECT_TRUE(Player(0).Enter());
        engine.ReceiveFromServerApp(host::OrderKick(description.room.users.at(Player(3).Who().slot).number));
        const HCLIENT client = JoinLate();
        Run(8);
        engine.RemoveClient(client);

        ASSERT_TRUE(RunToEnd(600)) << LastLines(story);
        EXPECT_TRUE(WasTold(" with the ")) << LastLines(story);
        // The best team has just the two rounds asked for; wins carried over from the match before
        // would show here.
        EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetMaxRoundWins(), 2) << LastLines(story);
        for (const std::size_t stayed : {0, 1, 2, 4, 5, 11}) EXPECT_TRUE(Player(stayed).IsInside()) << stayed;
        match->End();
        story.clear();
        // After passes 0 and 2 the next match stays in the loaded world, after pass 1 it gets a
        // new one. The match ordered after pass 3 isn't played.
        description.mapOptions.loadWorld = played % 2 == 1;
        Order(kind, 12);
    }
}
INSTANTIATE_TEST_SUITE_P(Matches, TeamModes,
                         testing::Values(kGameTypeLightTeamMatch, kGameTypeSpy, kGameTypeCaptainMatch));

struct BombOfTheSecondTeam : MatchPlayer {};
TEST_F(BombOfTheSecondTeam, IsDefusedByTheFirst) {
    Begin({.gameType = kGameTypeLightTeamMatch, .rounds = 20}, 16);
    GetRoomInfo()->nBombTeam = 1;  // as the map may say
    const auto isDefused = [this] { return WasTold(" begins to defuse the bomb."); };
    for (int seconds = 0; seconds < 400 && !isDefused() && !match->IsOver(); ++seconds) Run(1);
    EXPECT_TRUE(isDefused()) << LastLines(story);
}

struct LostBomb : MatchPlayer {};
TEST_F(LostBomb, IsCarriedOn) {
    BeginSample("bomb");
    bool lies = false, isCarriedOn = false;
    while (!match->IsOver() && !isCarriedOn) {
        const bool lay = lies;
        RunFrame();
        lies = g_pRoundMgr->m_bRoundStarted && FindDroppedBombPosition();
        // Outside a round lies is false as well, so without the last condition the end of a round
        // would look like somebody picking the bomb up.
        isCarriedOn = lay && !lies && g_pRoundMgr->m_bRoundStarted;
    }
    EXPECT_TRUE(isCarriedOn) << LastLines(story);
}

struct MoneyMatch : MatchPlayer {};
TEST_F(MoneyMatch, WhoHasNoGrenadeBuysOne) {
    constexpr int kStartMoney = 800, kPrice = 300;
    BeginSample("money");
    Run(6);
    for (const auto& [slot, user] : description.room.users) {
        // Whoever has fewer than four weapons must end with 800 - 300 = 500, the others with the
        // full 800.
        const bool buys = user.weapons.size() < 4;  // guns and a knife
        EXPECT_EQ(WasTold(user.id + " buys a Frag grenade."), buys) << user.id;
        EXPECT_EQ(g_pCharacterMgr->GetCharacter(slot)->m_nGameMoney, buys ? kStartMoney - kPrice : kStartMoney);
    }
}

/// The level has told of its exit when it was loaded, for the first match.
struct EscapeAgain : MatchPlayer {};
TEST_F(EscapeAgain, FindsItsExitInAWorldThatWasThere) {
    StartServer(0);
    // The order matters: the first pass loads the world that the second one finds.
    for (const bool loadsWorld : {true, false}) {
        const std::vector<std::string> told = PlayToEnd("escape", loadsWorld);
        EXPECT_TRUE(std::ranges::any_of(told, [](const std::string& line) { return line.ends_with(" gets away."); }))
            << LastLines(told);
    }
}

}  // namespace
