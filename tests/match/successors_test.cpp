// Whoever has done something leaves. Who gets his place hasn't done it.
#include "rules/participants.h"
#include "rules/rule_hooks.h"
#include "tests/match/match_player.h"

namespace {

// Plays sample matches and looks once a second for a player inside whose deeds in the game end
// record sum to more than zero. While more than three people are in the world, Replace lets him
// leave, orders a late user into his slot and expects that slot's deeds to read zero. Then the
// known user is ordered again and the leaver enters once more, so the next second can pick another
// doer.
struct Successors : MatchPlayer, testing::WithParamInterface<std::string> {
    /// What the mode would report of him now.
    static int CountDeeds(int slot) {
        GAMEPROTO_SS_GAMEEND report;
        RuleHook_FillGameEndRecord(report);
        const auto sum = [slot](const auto&... deeds) { return (static_cast<int>(deeds[slot]) + ...); };
        return sum(report.m_nBotKills, report.m_nDeathsByBots, report.m_nWaveAssists, report.m_nBattlePoints,
                   report.m_bWasKing, report.m_nWasCommander, report.m_nMissionSuccess, report.m_nMissionsFollowed,
                   report.m_nFollowerSuccess, report.m_nBlockedChallenges, report.m_nKingsPoints, report.m_nGPSPickUps,
                   report.m_nBombRuns, report.m_nTaggingScore, report.m_nParasitesRemoved, report.m_nBigHeadKills,
                   report.m_nBigHeadsKilled, report.m_nBigHeadPoints, report.m_nVIPKills, report.m_nEscapes);
    }
    void Replace(host::MadeUpPlayer& leaver) {
        const int slot = leaver.Slot();
        const host::RoomUser& known = description.room.users.at(slot);
        host::RoomUser late = known;
        late.id = late.name = "late";
        // The count is raised before it is added, so the numbers run 2001, 2002 and so on, and no
        // two late users share one.
        late.number = 2000 + ++count;
        leaver.Leave();
        OrderLate(slot, late);
        host::MadeUpPlayer idle(match->Ground(), {late.id, late.id, leaver.Slot(), late.team});
        // A failed ASSERT leaves only Replace, not the test, whose loop would go on without the
        // leaver.
        ASSERT_TRUE(idle.Enter());
        EXPECT_EQ(CountDeeds(slot), 0) << known.name;
        idle.Leave();
        OrderLate(slot, known);
        EXPECT_TRUE(leaver.Enter());
    }

    int count = 0;
};

TEST_P(Successors, HaveDoneNothing) {
    frameTime = 1.0f / 30;
    Describe(GetParam());
    description.room.rounds *= 6;  // some deeds are rare
    StartServer(0);
    OrderDescribed();
    for (int second = 0; second < 900 && !match->IsOver(); ++second) {
        Run(1);
        const auto& players = match->Ground().players;
        const auto doer = std::ranges::find_if(
            players, [](const auto& player) { return player->IsInside() && CountDeeds(player->Slot()) > 0; });
        // IsOver is asked again because the match may have ended in the second just run.
        if (doer != players.end() && !match->IsOver() && CountPlayers(IsInWorld) > 3) Replace(**doer);
    }
    // Without a single replacement the sample would have tested nothing.
    EXPECT_GT(count, 0);
}
INSTANTIATE_TEST_SUITE_P(Matches, Successors,
                         testing::Values("big-heads", "bots-mixed", "captains", "kings", "parasites",
                                         "super-soldier-kills", "tagging", "vip"),
                         Successors::NameOfSample);

}  // namespace
