// Who falls out of the level.
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "rules/round_mgr.h"
#include "tests/support/played_match.h"
#include "tests/support/strict_warps.h"

namespace {

// Far from where the bomb's carrier stands in x as well as in height, so a bomb left down here
// couldn't be taken for one left on the ground.
constexpr LTVector kAbyss{3000, -700, 0};

struct Falls : PlayedMatch {
    // Starts a match and returns whoever got the bomb, after a second on the ground at x = 100.
    // That second gives the server a known last place on the ground, which the tests compare with
    // the bomb's.
    MatchClient& BeginWithBomb() {
        Begin();
        Run(2);
        int carrier = 0;
        // Tries player 0, then 1, and takes 8 if neither has it. If 8 is the carrier, the variable
        // goes 0, 1, 8; the last one isn't looked at again.
        for (const int next : {1, 8})
            if (At(carrier).Character().GetWeaponSlotItem(kTargetSlotBomb) == kNoWeapon) carrier = next;
        At(carrier).StandAt({100, 0, 100});
        Run(1);
        return At(carrier);
    }
    // Needs a player who still holds the bomb. The tests fetch it before the fall and keep the
    // reference, since a dropped bomb is no longer looked up through its carrier.
    static CWeapon& BombOf(MatchClient& player) {
        return *GetWeapon(player.Character().GetWeaponSlotItem(kTargetSlotBomb));
    }
};

TEST_F(Falls, KillAndLeaveTheBombOnTheGround) {
    MatchClient& player = BeginWithBomb();
    const CWeapon& bomb = BombOf(player);
    LTVector living, dead;
    g_pPhysics->GetDims(player.Object(), living);
    player.StandAt(kAbyss);
    Run(0.3f);
    EXPECT_FALSE(player.Character().m_bAlive);
    EXPECT_TRUE(bomb.m_bDropped);
    // The place is the last one on the ground, x = 100, and not the 3000 where he died.
    EXPECT_NEAR(bomb.m_vDropPosition.x, 100, 1);
    EXPECT_GT(bomb.m_vDropPosition.y, 0);

    g_pPhysics->GetDims(player.Object(), dead);
    // A dead body gets almost no height, so it is out of the way; the respawn must give back the
    // old size.
    EXPECT_LT(dead.y, 1);
    player.Character().Respawn(false, 0, -1);
    g_pPhysics->GetDims(player.Object(), dead);
    EXPECT_EQ(dead, living) << "he can be hit again";
}

TEST_F(Falls, LeaveTheBombOnTheGroundWhenTheLineBreaks) {
    MatchClient& player = BeginWithBomb();
    const CWeapon& bomb = BombOf(player);
    player.StandAt(kAbyss);
    // No time runs between the fall and the leaving, so the bomb can't rely on his death to be
    // dropped.
    player.Leave();
    EXPECT_TRUE(bomb.m_bDropped);
    EXPECT_NEAR(bomb.m_vDropPosition.x, 100, 1);
}

TEST_F(Falls, BringBackWhomNothingKills) {
    Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 30, .respawnTime = 3});
    MatchClient& anna = At(0);
    // The first fall only means something while she is protected: a fall can't kill her then, so
    // she has to be lifted out instead.
    ASSERT_TRUE(anna.Character().m_bSuperMode) << "she has just come";
    anna.StandAt(kAbyss);
    Run(0.3f);
    EXPECT_TRUE(anna.Character().m_bAlive);
    EXPECT_GT(anna.Character().GetPosition().y, 0);

    // Lets the protection run out, so that the second fall is covered by the time without death
    // alone.
    Run(4);
    g_pRoundMgr->m_nNoDeathState = CRoundMgr::NoDeathState::Running;
    anna.StandAt(kAbyss);
    Run(8);
    EXPECT_TRUE(anna.Character().m_bAlive);
    EXPECT_GT(anna.Character().GetPosition().y, 0);
    // The second fall counts as one death even though she lives on; the first one under protection
    // added nothing.
    EXPECT_EQ(anna.Character().m_tScore[kScoreDeaths], 1);
}

TEST_F(Falls, BringNobodyBackTwiceWhoseLineIsSlow) {
    Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 30, .respawnTime = 3});
    MatchClient& anna = At(0);
    ASSERT_TRUE(anna.Character().m_bSuperMode);
    // Forty frames at 60 a second are two thirds of a second of reports from the old place. Each
    // of them lies in the abyss, but only one warp may go out.
    for (int frame = 0; frame < 40; ++frame) {  // she hasn't heard of it yet
        anna.Say(MSG_CS_VELANDROT, GAMEPROTO_CS_VELANDROT{.m_vPosition = kAbyss, .m_nInterval = 2});
        engine.RunFrame(1.0f / 60);
    }
    EXPECT_EQ(anna.CountHeard(MSG_SC_PLAYER_WARP), 1u);
    Run(0.3f);
    EXPECT_GT(anna.Character().GetPosition().y, 0);
}

/// Who reports only ten times in a second covers metres in each of them.
TEST_F(Falls, AreNoWarps) {
    Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 30, .respawnTime = 3});
    MatchClient& anna = At(0);
    // Must live as long as the test, as the checks below depend on it.
    const StrictWarps checks;
    // Half-second steps shift the fall against that two-second rhythm: 5, 5.5, 6 and 6.5 leave
    // remainders of 1, 1.5, 0 and 0.5.
    for (const float wait : {5.0f, 5.5f, 6.0f, 6.5f}) {  // the server looks after her every two seconds
        RunUntil([&] { return anna.Character().m_bAlive; });
        anna.StandAt({1990, 0, 0});
        Run(wait);
        // She reports a free fall, 90 - 850 * t * t: 81.5 after 0.1 s, 56 after 0.2 s. At one
        // second a single report already covers more than 160 units. The loop ends with her death,
        // or after three seconds if it never comes.
        for (float time = 0; time < 3 && anna.Character().m_bAlive; time += 0.1f) {
            anna.Say(MSG_CS_VELANDROT,
                     GAMEPROTO_CS_VELANDROT{.m_vPosition = {2050, 90 - 850 * time * time, 0}, .m_nInterval = 10});
            Run(0.1f);
        }
        EXPECT_FALSE(anna.Character().m_bAlive);
        ASSERT_FALSE(anna.Character().m_bHackReported) << wait;
    }
    RunUntil([&] { return anna.Character().m_bAlive; });
    Run(1);
    // The flag is looked at before each move, so the three steps at height 0 are cleared inside
    // the loop and the jump to 1000 is judged after it.
    for (const float height : {0.0f, 0.0f, 0.0f, 1000.0f}) {
        EXPECT_FALSE(anna.Character().m_bHackReported);
        anna.StandAt({1990, height, 0});
    }
    EXPECT_TRUE(anna.Character().m_bHackReported) << "nobody falls upwards";
}

}  // namespace
