/*
 * Sends neck attacks from one client against another and checks who dies, what it scores and which
 * messages go out. SetUp begins a match by kills and waits until players can be hurt; Put then
 * sets place and view, and Attack sends the request. An attack can fail by distance and view, by
 * following the last one too soon, or by the state and team of the two.
 */
#include "player/player_obj.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "tests/support/played_match.h"

#include <numbers>

namespace {

class NeckAttack : public PlayedMatch {
protected:
    void SetUp() override {
        constexpr int kNeckAttackMap = 41;
        Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10, .respawnTime = 3},
              "AntiNeckAttackVolume\n Name Safe\n Pos 1500 50 0\n Dims 100 200 300\n", kNeckAttackMap);
        Run(4);  // at first nothing hurts
        ForgetMessages();
    }
    // Turns about the vertical axis only and is sent in radians: 180 degrees become pi. The view
    // goes through the client's own message, as in play.
    static void Put(MatchClient& player, float z, float degrees) {
        player.StandAt({0, 0, z});
        player.Say(MSG_CS_GUNDIRROT,
                   GAMEPROTO_CS_GUNDIRROT{.m_vAngles = {0, degrees * std::numbers::pi_v<float> / 180, 0}});
    }
    void Attack(MatchClient& attacker, const MatchClient& victim) {
        MessageWriter message = Pack(MSG_CS_TWISTNECK_ACT);
        message.WriteObject(victim.Object());
        Send(attacker.Client(), message);
    }
};

TEST_F(NeckAttack, KillsAnEnemyWhomHeCanReach) {
    MatchClient &attacker = At(0), &friendly = At(1), &victim = At(8);
    // With both looking along z, 600 is near enough and 601 is not. At 900 it takes a turned view:
    // the attacker's limit lies between 50 and 60 degrees, the victim's between 130 and 145.
    const struct {
        float distance, attackerLooks, victimLooks;  // degrees; 0 is where the victim is
        bool succeeds;
    } kCases[] = {{601, 0, 0, false}, {900, 50, 0, false}, {900, 0, 130, false}, {600, 0, 0, true},
                  {900, 60, 0, true}, {900, 0, 145, true}, {100, 0, 0, true}};
    for (const auto& [distance, attackerLooks, victimLooks, succeeds] : kCases) {
        SCOPED_TRACE(testing::Message() << distance << " " << attackerLooks << " " << victimLooks);
        Put(attacker, 0, attackerLooks);
        Put(victim, distance, victimLooks);
        // Each case counts from nothing, so the answers below are exactly 0 or 1.
        ForgetMessages();
        const int kills = attacker.Character().m_tScore[kScoreKills];
        Attack(attacker, victim);
        EXPECT_EQ(victim.Character().m_bAlive, !succeeds);
        EXPECT_EQ(attacker.Character().m_tScore[kScoreKills], kills + (succeeds ? 3 : 0)) << "it counts three times";
        EXPECT_EQ(attacker.CountHeard(MSG_SC_TWISTNECK_FAIL), succeeds ? 0u : 1u);
        for (const MatchClient* const hearer : {&attacker, &friendly, &victim})
            EXPECT_EQ(hearer->CountHeard(MSG_SC_TWISTNECK), succeeds ? 1u : 0u);
        // After a refusal the victim still lives, so the next case needs no waiting.
        if (!succeeds) continue;
        const auto scores = victim.Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE);
        ASSERT_EQ(scores.size(), 1u);
        EXPECT_EQ(scores[0].m_nHealth, 0);
        // The death must be counted before the score is sent, or the clients would show one too
        // few.
        EXPECT_EQ(scores[0].m_nDeaths, victim.Character().m_tScore[kScoreDeaths]);
        // A success moves the two together: 60 apart and both at height 140, however far away the
        // attacker began.
        const LTVector way = victim.Character().GetPosition() - attacker.Character().GetPosition();
        EXPECT_NEAR(vectors::Length(way), 60, 0.1f);
        EXPECT_EQ(way.y, 0);
        EXPECT_FLOAT_EQ(attacker.Character().GetPosition().y, 140);
        Run(9);  // until he lives again and can be hurt
    }
}

TEST_F(NeckAttack, TakesASecond) {
    MatchClient &attacker = At(0), &first = At(8), &second = At(9);
    Put(attacker, 0, 0);
    Put(first, 100, 0);
    Put(second, 100, 0);
    Attack(attacker, first);
    // Stands just as well as the first one did, so only the time since the last attack can refuse
    // it; after 1.1 seconds the same request succeeds.
    Attack(attacker, second);
    EXPECT_FALSE(first.Character().m_bAlive);
    EXPECT_TRUE(second.Character().m_bAlive);
    Run(1.1f);
    Attack(attacker, second);
    EXPECT_FALSE(second.Character().m_bAlive);
}

TEST_F(NeckAttack, IsRefusedForFriendsTheDeadAndNobody) {
    MatchClient &attacker = At(0), &victim = At(8);
    Put(attacker, 0, 0);
    Put(victim, 100, 0);
    Put(At(1), 100, 0);
    Attack(attacker, At(1));
    EXPECT_EQ(attacker.CountHeard(MSG_SC_TWISTNECK_FAIL), 1u);
    // A request without an object gets no answer at all, not even a refusal, so the count stays at
    // 1.
    Send(attacker.Client(), Pack(MSG_CS_TWISTNECK_ACT));
    EXPECT_EQ(attacker.CountHeard(MSG_SC_TWISTNECK_FAIL), 1u) << "there is no victim";
    Attack(attacker, victim);
    // The victim is dead by now. This refusal goes to the attacker, and the dead one's own request
    // below is refused to him.
    Attack(attacker, victim);
    Attack(victim, attacker);
    EXPECT_EQ(attacker.CountHeard(MSG_SC_TWISTNECK_FAIL), 2u);
    EXPECT_EQ(victim.CountHeard(MSG_SC_TWISTNECK_FAIL), 1u);
    EXPECT_TRUE(attacker.Character().m_bAlive && At(1).Character().m_bAlive);
    EXPECT_EQ(victim.Character().m_tScore[kScoreDeaths], 1);
}

}  // namespace
