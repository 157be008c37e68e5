// What clients say before they can know how things stand.
#include "player/client_talk.h"

#include "cheat/options.h"
#include "player/player_obj.h"
#include "protocol/cheat.h"
#include "protocol/movement.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "shell/globals.h"
#include "tests/support/played_match.h"
#include "tests/support/strict_warps.h"

namespace {

struct CrossingMessages : PlayedMatch {
    static void Acknowledge(MatchClient& client) { client.Say(MSG_CS_RESPAWN_ACK, GAMEPROTO_CS_RESPAWN_ACK{}); }
    static void Walk(MatchClient& client, const LTVector& place) {
        client.Say(MSG_CS_VELANDROT, GAMEPROTO_CS_VELANDROT{.m_vPosition = place, .m_nInterval = 3});
    }
};

// Two respawns leave two acknowledgements outstanding. After the first one she still counts as
// speaking of an old life: she stays where she walked, and her wish for another weapon is ignored.
// Only the second puts her at the start of the new life.
TEST_F(CrossingMessages, OfTheOldLifeConcernNobodyInTheNewOne) {
    Begin();
    MatchClient& anna = At(0);
    CPlayerObj& character = anna.Character();
    const LTVector old = character.GetPosition() + LTVector{0, 0, 900};
    character.Respawn(false, 0, -1);
    character.Respawn(false, 0, -1);
    const LTVector start = character.GetPosition();
    const int misses = character.m_nSequenceMisses;
    for (const bool isLast : {false, true}) {
        Walk(anna, old);
        EXPECT_EQ(character.GetPosition(), old) << "movement is taken";
        anna.TakeWeapon(kTargetSlotSecondary);
        EXPECT_EQ(character.GetCurrentWeaponSlot(), kTargetSlotPrimary);
        Acknowledge(anna);
        EXPECT_EQ(character.GetPosition(), isLast ? start : old);
    }
    Run(0.1f);  // until she has her weapons
    anna.TakeWeapon(kTargetSlotSecondary);
    EXPECT_EQ(character.GetCurrentWeaponSlot(), kTargetSlotSecondary);
    EXPECT_EQ(character.m_nSequenceMisses, misses) << "all of them count in the sequence";
}

// Each pass sends five shots and then a step of movement. With a skip count of 2 the first two
// passes are tolerated and the third is reported, so the five shots of one moment weigh as one;
// counted singly they would exceed the limit in the first pass.
TEST_F(CrossingMessages, MayBeTheShotsOfAMoment) {
    Begin();
    auto& option = GetCheckOption<CHiddenHackOption>();
    const CHiddenHackOption before = option;
    option.m_bActive = option.m_bKickUser = true;
    option.m_nCode = 28;
    option.m_nMaxSkipCount = 2;
    CPlayerObj& character = At(0).Character();
    character.Respawn(false, 0, -1);
    for (const bool isReported : {false, false, true}) {
        At(0).Shoot(At(8), 5);
        EXPECT_EQ(character.m_bHackReported, isReported);
        Walk(At(0), character.GetPosition());
    }
    // The reference changed the option itself, so the copy goes back for the tests that run later.
    option = before;
}

TEST_F(CrossingMessages, NobodyGainsByNeverAcknowledging) {
    Begin();
    At(0).Character().Respawn(false, 0, -1);
    EXPECT_TRUE(SpeaksOfOldLife(At(0).Character()));
    // No acknowledgement has come, so it is the ten seconds alone that end the excuse.
    engine.SetMilliseconds(g_pServer->Milliseconds() + 10000);
    EXPECT_FALSE(SpeaksOfOldLife(At(0).Character()));
}

TEST_F(CrossingMessages, OfTheOldPlaceAreNoOffence) {
    Begin();
    const StrictWarps checks;
    CPlayerObj& character = At(0).Character();
    const LTVector here = character.GetPosition(), there = here + LTVector{0, 0, 1500};
    for (int i = 0; i < 3; ++i) Walk(At(0), here);
    character.SendPlayerWarp(there);
    // The first two steps stand for messages that were under way when the warp was sent. Once the
    // client has spoken from the new place the excuse is used up, and the same old coordinates
    // count as a jump.
    for (const LTVector& place : {here, here, there, there, there}) Walk(At(0), place);
    EXPECT_FALSE(character.m_bHackReported);
    Walk(At(0), here);
    EXPECT_TRUE(character.m_bHackReported) << "nobody has sent him back";
}

TEST_F(CrossingMessages, MayCountThoseThatNobodyChecks) {
    Begin();
    const int misses = At(0).Character().m_nSequenceMisses;
    // Three pings go before each step, first without a number in the sequence and then with one.
    // Neither may add a miss, so the check at the next step must allow for the numbers that the
    // pings have used.
    for (const bool counts : {false, true}) {
        for (int i = 0; i < 8; ++i) {
            for (int ping = 0; ping < 3; ++ping) {
                if (counts)
                    At(0).Say(MSG_CS_PING, GAMEPROTO_CS_PING{});
                else
                    At(0).Say(Pack(MSG_CS_PING, GAMEPROTO_CS_PING{}));
            }
            Walk(At(0), At(0).Middle());
        }
        EXPECT_EQ(At(0).Character().m_nSequenceMisses, misses) << counts;
    }
}

}  // namespace
