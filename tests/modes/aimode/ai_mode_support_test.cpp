/*
 * Checks the bomb counter and the ride towers of the AI modes. Bombs are registered in pairs and
 * leave the count as they explode. Towers are found by their handle or by the player who rides
 * them, take damage through a notice to the round manager, and are charged while nobody rides
 * them.
 */
#include "modes/aimode/ai_mode_support.h"

#include "modes/aimode/ride_tower.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "rules/rule_selector.h"
#include "tests/support/fighters.h"

namespace {

struct AIModeObjects : FightFixture {};

TEST_F(AIModeObjects, BombsAreKnownUntilTheyExplode) {
    AIModeSupport support;
    const std::uint16_t first = support.RegisterBombs();
    // Each call takes two numbers in a row, so the next pair starts two higher.
    EXPECT_EQ(support.RegisterBombs(), first + 2);
    EXPECT_EQ(support.GetBombCount(), 4);
    // The second explosion of the same bomb must not count: 4 becomes 3 and not 2.
    for (int i = 0; i < 2; ++i) support.OnBombExploded(first + 1);
    EXPECT_EQ(support.GetBombCount(), 3);
}

TEST_F(AIModeObjects, RideTowersAreHurtByANoticeAndChargedWhileIdle) {
    constexpr int kCanyon = 45;  // map
    StartFight(kGameTypeAI3);
    GameRuleSelector::GetInstance().SetGameType(kGameTypeAI3);
    // The mode and the map are set before the towers are created.
    g_pSShell->m_nMapIndex = kCanyon;
    const HCLIENT client = Join();
    const auto create = [] {
        return dynamic_cast<AIRideTower*>(g_pServer->CreateObject(g_pServer->FindClass("AIRideTower"), {}));
    };
    AIRideTower *const ridden = create(), *const idle = create();
    ASSERT_TRUE(ridden && idle);
    // A tower with a player is a ridden one. The other keeps the value it was created with and
    // counts as idle.
    ridden->m_nPlayer = 9;
    EXPECT_EQ(FindRideTowerOf(9), ridden);
    EXPECT_EQ(FindRideTower(idle->m_hObject), idle);

    MessageWriter notice = Pack(kNoticeDamageRideTowers);
    notice.WriteBits(30, 32);
    g_pServer->SendToObject(notice, {}, g_pRoundMgr->m_hObject);
    // One notice hurts all towers, idle or ridden: 100 less 30.
    EXPECT_EQ(idle->m_fHealth, 70);
    ForgetMessages();
    ChargeIdleRideTowers();
    EXPECT_EQ(idle->m_fHealth, 100);
    // The ridden tower stays at 70, and the single answer below is for the idle one.
    EXPECT_EQ(ridden->m_fHealth, 70);
    EXPECT_EQ(Heard(client, MSG_SC_AIMODE_RIDETOWER_CHARGE_ACK).size(), 1u);
    // The pointer to the ridden tower must not be used from here on.
    g_pServer->RemoveObject(ridden->m_hObject);
    RunFrames();
    EXPECT_EQ(FindRideTowerOf(9), nullptr);
}

}  // namespace
