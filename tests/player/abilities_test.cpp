/*
 * Checks the rules for a player's special abilities: the tackle and its gauge, stolen energy, the
 * skills of mutants and the kills that count in ghost matches. Begin starts a match of the wanted
 * type and puts player 3 into it. The tests then set his state by hand, call one of his methods,
 * and look at his fields and at the messages that were sent.
 */
#include "character/damage_types.h"
#include "protocol/combat.h"
#include "protocol/nano.h"
#include "protocol/player_motion.h"

#include "ai/level/event_objects.h"
#include "data/nano_character_bute.h"
#include "tests/player/combat_fixture.h"

#include <set>
#include <utility>

namespace {

struct PlayerAbilities : CombatFixture {
    // Call it first in each test, as player is null until then. The messages are forgotten last,
    // so that those of his arrival aren't counted among the answers.
    void Begin(int gameType) {
        StartFight(gameType);
        player = &AddPlayer(3, 0);
        ForgetMessages();
    }

    Fighter* player = nullptr;
};

}  // namespace

TEST_F(PlayerAbilities, TackleWhileTheGaugeLasts) {
    Begin(kGameTypeAI);
    const struct {
        std::uint8_t gauge;
        bool isFree;
        std::uint8_t left, shown, cost;
    } cases[] = {{8, false, 8, 0, 0}, {15, false, 5, 5, 10}, {10, false, 0, 0, 10}, {50, true, 50, 50, 0}};
    for (const auto& [gauge, isFree, left, shown, cost] : cases) {
        ForgetMessages();
        player->m_Tackle.m_nGauge = gauge;
        player->m_Tackle.m_fDuration = 1;
        g_bUnlimitedTackle = isFree;
        GAMEPROTO_CS_REQ_TACKLE request;
        request.m_nPlayer = 3;
        request.m_bStart = true;
        player->OnReqTackle(request);
        request.m_nPlayer = 4;
        player->OnReqTackle(request);  // another player's
        // Both requests together may bring one answer, since the second names player 4 and isn't
        // his to make.
        const auto answer = HeardOnce<GAMEPROTO_SC_RES_TACKLE>({}, MSG_SC_RES_TACKLE);
        EXPECT_EQ(player->m_Tackle.m_nGauge, left) << int{gauge};
        EXPECT_EQ(answer.m_nGauge, shown);
        EXPECT_EQ(answer.m_nCost, cost);
        EXPECT_EQ(player->m_Tackle.m_bTackling, gauge >= 10);
    }
    // The switch is global and would otherwise stay on for the tests that follow.
    g_bUnlimitedTackle = false;
}

TEST_F(PlayerAbilities, RegainTheTackleGauge) {
    Begin(kGameTypeAI);
    TackleState& tackle = player->m_Tackle;
    tackle = {.m_nGauge = 20, .m_fGauge = 20, .m_fDuration = 1, .m_nRegainRate = 10, .m_bRegaining = true};
    tackle.m_bTackling = true;
    // Long enough to end a tackle of one second, but the gauge doesn't grow yet. That begins
    // within the next second.
    player->UpdateTackleGauge(4.5f);
    EXPECT_EQ(tackle.m_nGauge, 20);
    EXPECT_FALSE(tackle.m_bTackling);
    EXPECT_FALSE(HeardOnce<GAMEPROTO_SC_RES_TACKLE_END>({}, MSG_SC_RES_TACKLE_END).m_bOn);
    player->UpdateTackleGauge(1);
    EXPECT_EQ(tackle.m_nGauge, 31);
    // 500 seconds would bring far more than there is room for. The gauge stops at 100, and the
    // regaining ends with it.
    player->UpdateTackleGauge(500);
    EXPECT_EQ(tackle.m_nGauge, 100);
    EXPECT_FALSE(tackle.m_bRegaining);
}

TEST_F(PlayerAbilities, StealEnergyUpToThreeTimes) {
    Begin(kGameTypeTeamMatch);
    const KillRecord steal{.m_bVVIPBuff = true}, release{.m_nDamageType = kDamageEnergyRelease};
    // Each row has the count expected after that kill, and the count carries over from row to row,
    // so the order matters. A fourth steal stays at 3, and a release empties it.
    const std::pair<const KillRecord*, int> kills[] = {{&release, 0}, {&steal, 1}, {&steal, 2},
                                                       {&steal, 3},   {&steal, 3}, {&release, 0}};
    for (const auto& [kill, count] : kills) {
        player->UpdateEnergyStealCount(*kill);
        EXPECT_EQ(player->m_nEnergySteals, count);
    }
    // Messages go out for changes alone: 1, 2, 3 and back to 0. The release at 0 and the fourth
    // steal change nothing.
    EXPECT_EQ(Heard({}, MSG_SC_SET_ENERGY_STEAL_CNT).size(), 4u);
}

TEST_F(PlayerAbilities, OfMutantsNeedTheirSkillAndTime) {
    Begin(kGameTypeNano3);
    player->m_bNano = true;
    player->m_nNanoCharacterId = kNanoUsual;  // uses skill 1
    engine.SetMilliseconds(player->m_NanoSkillTimer.m_nStart + 99);
    EXPECT_FALSE(player->CheckUseNanoSkill(1)) << "too early";
    engine.SetMilliseconds(player->m_NanoSkillTimer.m_nStart + 100);
    EXPECT_FALSE(player->CheckUseNanoSkill(2));
    // Works at the same moment at which skill 2 was refused, so a refused try doesn't start the
    // wait again.
    EXPECT_TRUE(player->CheckUseNanoSkill(1));
    // Reads the start of the timer anew after the successful use, so that the next refusal can't
    // be a matter of time.
    engine.SetMilliseconds(player->m_NanoSkillTimer.m_nStart + 100);
    // This is the shared record of kind 3 and not a copy, so its skill has to be put back below.
    auto& kind = const_cast<NanoCharacterBute&>(*GetNanoCharacterBute(player->m_nNanoCharacterId = 3));
    const int own = std::exchange(kind.NanoSkill, -1);
    EXPECT_FALSE(player->CheckUseNanoSkill(1)) << "this kind has none";
    kind.NanoSkill = own;
    player->m_nNanoCharacterId = kNanoUsual;
    EXPECT_TRUE(player->CheckUseNanoSkill(1));
    player->m_bNano = false;
    EXPECT_FALSE(player->CheckUseNanoSkill(1));
}

TEST_F(PlayerAbilities, CountGhostKillsByTimeOrDistance) {
    Begin(kGameTypeGhostElimination);
    Fighter& victim = AddPlayer(5, 1);
    const struct {
        bool isGhost;
        float time, distance;
        int kills;
    } cases[] = {{true, 59.9f, 0, 1}, {true, 60, 9000, 0}, {false, 0, 2320, 0}, {false, 90, 2321, 1}};
    for (const auto& [isGhost, time, distance, kills] : cases) {
        player->m_nGhostMatchKills = 0;
        player->m_bFuryGhost = isGhost;
        g_pRoundMgr->m_fRoundPlayTime = time;
        // He stands at the origin, so the victim's x is the distance between them.
        g_pServer->SetPosition(player->m_hObject, {});
        g_pServer->SetPosition(victim.m_hObject, {distance, 0, 0});
        player->CountGhostMatchKill(&victim);
        EXPECT_EQ(player->m_nGhostMatchKills, kills) << time;
    }
}
