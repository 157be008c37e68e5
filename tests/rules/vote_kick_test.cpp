/*
 * Plays polls about throwing a player out, from the request over the votes to the result that the
 * players hear. The fixture seats five people, slots 0 to 2 on one side and 3 and 4 on the other,
 * and the tests talk to the one global poll by slot through Ask and Vote. A poll ends when the
 * last vote is in, when its time is over or when it is finished by hand, and only then can the
 * next one start.
 */
#include "rules/vote_kick.h"

#include "data/host_tables.h"
#include "equipment/explosive.h"
#include "player/player_obj.h"
#include "protocol/match_notices.h"
#include "protocol/round.h"
#include "protocol/server_app.h"
#include "tests/player/life_fixture.h"

namespace {

struct VoteKick : LifeFixture {
    VoteKick() : LifeFixture({""}) {}

    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        for (std::uint8_t slot = 0; slot < 5; ++slot) players.push_back(&AddPlayer(slot, slot >= 3));
    }
    // The name in the request is wrong on purpose: the target has to be found by his user number.
    VoteKickStart Ask(int requester, int target) {
        return g_pVoteKickPoll->Start(players[requester],
                                      {.m_Target = "somebody", .m_nTargetUserNumber = players[target]->m_nUsn});
    }
    void Vote(int voter, bool yes) { g_pVoteKickPoll->Cast(players[voter]->GetName(), yes); }
    // Gives -1 unless exactly one result was heard, so a result sent twice fails too. Messages of
    // an earlier poll must be forgotten first.
    int GetResult() {
        const auto results = Heard<GAMEPROTO_SC_FORCELEAVE_POLLRESULT>(*players[0], MSG_SC_FORCELEAVE_POLLRESULT);
        return results.size() == 1 ? results[0].m_nResult : -1;
    }

    std::vector<CPlayerObj*> players;
};

}  // namespace

TEST_F(VoteKick, RefusesToStart) {
    players[1]->m_nCharacterKind = kCharacterComputer;
    EXPECT_EQ(Ask(0, 1), VoteKickStart::NoSuchPlayer);
    players[1]->m_nCharacterKind = kCharacterHuman;
    EXPECT_EQ(Ask(0, 3), VoteKickStart::OtherTeam);
    GetUserInfoSlot(0)->bPrivilege = true;
    EXPECT_EQ(Ask(0, 3), VoteKickStart::Started);
    EXPECT_EQ(Ask(1, 2), VoteKickStart::PollRuns);
    g_pVoteKickPoll->Finish();
    // The target is of his own team and no poll runs, so what stops player 0 is his earlier
    // request.
    EXPECT_EQ(Ask(0, 1), VoteKickStart::AlreadyAsked);
    for (int i = 2; i < 5; ++i) players[i]->m_nCharacterKind = kCharacterComputer;
    // Only players 0 and 1 are still people here. Player 2 makes the third below, which is enough.
    EXPECT_EQ(Ask(1, 0), VoteKickStart::TooFewVoters);
    players[2]->m_nCharacterKind = kCharacterHuman;
    GetUserInfoSlot(2)->bObserver = true;
    EXPECT_EQ(Ask(2, 0), VoteKickStart::Started) << "who watches has a vote like all people";
}

TEST_F(VoteKick, WithoutATableMoreThanHalfMustAgree) {
    ASSERT_EQ(Ask(0, 1), VoteKickStart::Started);
    const auto starts = Heard<GAMEPROTO_SC_FORCELEAVE_POLLSTART>(*players[4], MSG_SC_FORCELEAVE_POLLSTART);
    ASSERT_EQ(starts.size(), 1u);
    EXPECT_EQ(starts[0].m_Target, players[1]->GetName()) << "whatever the request calls him";
    Vote(2, true);
    // A repeated vote must not count: with the one who asks there are two for it, and a third
    // would reach the three that are needed of five.
    Vote(2, true);
    Vote(3, false);
    EXPECT_EQ(GetResult(), -1) << "one is missing";
    Vote(4, false);
    EXPECT_EQ(g_pVoteKickPoll->GetRequiredVotes(), 3);
    EXPECT_EQ(GetResult(), 0);
    EXPECT_FALSE(players[1]->m_bVoteKicked);
}

TEST_F(VoteKick, TheTableSaysHowManyMustAgree) {
    std::string columns = "game_type:i", row = "1";
    // Only column v2 asks for two votes. If another one were read, five would be needed and the
    // poll would fail.
    for (int i = 0; i < 28; ++i) columns += " v" + std::to_string(i) + ":i", row += i == 2 ? " 2" : " 5";
    engine.SetTable(kVoteKickTable, host::ParseHostTable(columns + "\n" + row + "\n", "123"));
    ASSERT_TRUE(g_pExplosive);
    // The target is busy defusing when he is voted out, to show that the kick breaks this off.
    g_pExplosive->m_nState = BombState::Planted;
    ASSERT_TRUE(g_pExplosive->StartDefuse(players[1]->m_nUsn, g_pExplosive->m_vPosition));

    ASSERT_EQ(Ask(0, 1), VoteKickStart::Started);
    Vote(2, true);
    // Just past fifteen seconds the next Update closes the poll, though players 3 and 4 haven't
    // voted.
    engine.SetMilliseconds(engine.clock.Milliseconds() + 15001);
    g_pVoteKickPoll->Update();
    EXPECT_EQ(GetResult(), 1) << "who is silent says no, but two are enough";
    EXPECT_TRUE(players[1]->m_bVoteKicked);
    EXPECT_GT(players[1]->m_fKickTimer, 0);
    EXPECT_FALSE(g_pExplosive->IsDefusingUser(1));
    EXPECT_EQ(HeardByServerApp(AppNotice::VoteKick, 101).size(), 1u);
}

TEST_F(VoteKick, ImmunityIsUsedUp) {
    GetUserInfoSlot(1)->nVoteImmunity = 1;
    for (const int result : {3, 1}) {
        ForgetMessages();
        // Without this the second request would be refused as already made. The immunity isn't
        // renewed, so the first poll ends with 3 and the second with 1.
        players[0]->m_nVoteKickRequests = players[0]->m_nLifeVoteKickRequests = 0;
        ASSERT_EQ(Ask(0, 1), VoteKickStart::Started);
        for (const int voter : {2, 3, 4}) Vote(voter, true);
        EXPECT_EQ(GetResult(), result);
    }
}
