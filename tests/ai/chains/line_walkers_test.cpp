/*
 * Checks what happens to single walkers at the end of their line and in the special moves of
 * bosses. Most tests set position, progress or phase by hand, call one update method of the
 * monster and look at the outcome, so little depends on real walking. The clock moves by Wait,
 * which makes timed moves exact enough to check halfway. A boss that gets through is not killed:
 * it leaves the map, the group pauses, and it comes back later with or without a grinder.
 */
#include "ai/chains/attributes.h"
#include "protocol/ai.h"
#include "rules/ai_levels.h"
#include "tests/ai/chains_fixture.h"

namespace {

class LineWalkers : public ChainsFixture {
protected:
    static void Place(int controlKey, const LTVector& position) {
        g_pServer->SetPosition(Monster(controlKey).m_hObject, position);
    }
};

TEST_F(LineWalkers, HurtThePlayersWhenTheyGetThrough) {
    StartChains(Walkers(3));
    CPlayerObj& player = AddPlayer(8, 1);
    RunManager(0.2f);
    SpreadOut();
    RunFrames(2);
    const int health = player.m_nHealth;
    AIServerObject& first = Monster(1);
    // The end is reached within 250 units, the border included: 251 is still outside, 250 is
    // through.
    Place(1, kEndPlace + LTVector{251, 0, 0});
    EXPECT_FALSE(first.CheckZumaFinish());
    Place(1, kEndPlace + LTVector{250, 0, 0});
    EXPECT_TRUE(first.CheckZumaFinish());
    EXPECT_FALSE(first.CheckZumaFinish()) << "once";
    EXPECT_FALSE(first.m_bAlive);
    // 30 is the end damage in the fixture's tuning table.
    EXPECT_EQ(player.m_nHealth, health - 30);
    EXPECT_EQ(GetChains(), (std::vector<std::vector<int>>{{2, 3}}));
}

TEST_F(LineWalkers, BringTheGrinderWhenTheirBossIsThrough) {
    StartChains(Walker("1 20 24 0 0 0") + Walker("2 10 0 0 0 0"));
    CPlayerObj& player = AddPlayer(8, 1);
    GetRoomInfo()->nAILevel = kBossLevel;
    RunManager(1);
    AIServerObject& head = Monster(1);
    head.m_dLineProgress = 900;
    head.m_bPathFinished = true;
    ASSERT_TRUE(head.CheckZumaElectrocution(false));
    // An ordinary walker would die here. The boss stays alive at the invalid position, with its
    // group paused, until it is called back.
    EXPECT_TRUE(head.m_bAlive);
    EXPECT_TRUE(Chains().m_bGroupPause);
    EXPECT_EQ(head.GetPosition(), kInvalidVector);

    // An ordinary monster plays the grinder: it gets the start node and the target that the
    // descent works with, and its updates are called by hand.
    AIServerObject& grinder = Monster(2);
    Place(2, {0, 0, 0});
    grinder.m_nSpawnNodeId = kStart;
    grinder.m_vKindTarget = {0, -300, 0};
    RunScriptString("JumaGrinderMoveTimePhase1 <- 1000; JumaGrinderRotationPhase1 <- 2.5;");
    // The first call begins a delay. After 1000 milliseconds the descent has still not started;
    // 100 more get it past that point.
    grinder.UpdateGrinderDescent();
    Wait(1000);
    grinder.UpdateGrinderDescent();
    EXPECT_FALSE(grinder.m_bGrinderStarted);
    Wait(100);
    grinder.UpdateGrinderDescent();
    // Half of the scripted 1000 milliseconds. From 0 down to -300 this makes a height of -150 and
    // a progress of 0.5.
    Wait(500);
    ForgetMessages();
    grinder.UpdateGrinderDescent();
    EXPECT_NEAR(grinder.GetPosition().y, -150, 5);
    const auto moves = Heard<GAMEPROTO_SC_INIT_MOVE_INV_Y>(player, MSG_SC_INIT_MOVE_INV_Y);
    ASSERT_EQ(moves.size(), 1u);
    EXPECT_NEAR(moves[0].m_fProgress, 0.5f, 0.02f);
    EXPECT_EQ(moves[0].m_fRotation, 2.5f);
    // 1100 milliseconds in all exceed the move time, so this update ends the descent and the
    // grinder with it.
    Wait(600);
    grinder.UpdateGrinderDescent();
    EXPECT_FALSE(grinder.m_bAlive);

    RunManager(1.2f);
    EXPECT_FALSE(head.m_bRemovedFromMap) << "the boss sets off again";
    EXPECT_EQ(head.GetPosition(), (LTVector{0, 0, 0}));
}

TEST_F(LineWalkers, WaitAtTheEndUntilTheyCanDieThere) {
    StartChains(Walker("1 10 24 0 0 0"));
    RunManager(1);
    AIServerObject& walker = Monster(1);
    walker.m_dLineProgress = 900;
    walker.m_bPathFinished = true;
    // A hit of 100 would shrink to 0.001 at this scale, so the death at the end must not depend on
    // scaled damage.
    walker.m_AIData.fDamageScale = 0.00001f;
    // While the head changes its phase nobody may die at the end. The refused check must leave no
    // trace, as the same walker is tried again right after.
    Chains().m_bHeadPhaseChange = true;
    EXPECT_FALSE(walker.CheckZumaElectrocution(false));
    EXPECT_FALSE(walker.m_bRemovedFromMap || walker.m_bElectrocuted);
    Chains().m_bHeadPhaseChange = false;
    EXPECT_TRUE(walker.CheckZumaElectrocution(false));
    EXPECT_FALSE(walker.m_bAlive) << "however tough it is";
}

TEST_F(LineWalkers, StayAwayWhenSomebodyJoinsLate) {
    StartChains(Walker("1 20 24 0 0 0"));
    GetRoomInfo()->nAILevel = kBossLevel;
    RunManager(1);
    RunFrames(2);
    AIServerObject& head = Monster(1);
    head.m_dLineProgress = 900;
    head.m_bPathFinished = true;
    ASSERT_TRUE(head.CheckZumaElectrocution(false));

    // Needs both the player object and the slot's user info, because lateness and team are kept in
    // the slot.
    const auto joinLate = [this](int slot) -> CPlayerObj& {
        CPlayerObj& player = AddPlayer(slot, 1);
        player.m_bFirstUpdateDone = true;
        GetUserInfoSlot(slot)->nTeamNumber = 1;
        GetUserInfoSlot(slot)->bJoinedLate = true;
        return player;
    };
    const CPlayerObj& late = joinLate(9);
    RunManager(0.1f);
    // The late player must learn of the boss even while it is off the map, but must not see it
    // there.
    EXPECT_EQ(CountHeard(late, MSG_SC_AI_ADD), 1u);
    EXPECT_EQ(g_pCommon->Flags(head.m_hObject, FlagWord::Main) & kFlagVisible, 0u);
    RunFrames(30);
    EXPECT_TRUE(head.m_bAlive);
    EXPECT_EQ(head.GetPosition(), kInvalidVector);
    // Up to 1.5 seconds in steps, stopping as soon as the boss is back.
    for (int i = 0; i < 15 && head.m_bRemovedFromMap; ++i) RunManager(0.1f);
    EXPECT_FALSE(head.m_bRemovedFromMap) << "the table has no grinder that would call the boss back";
    const CPlayerObj& latest = joinLate(10);
    RunManager(1);
    EXPECT_EQ(CountHeard(latest, MSG_SC_AI_ADD), 1u) << "the others know the boss that sets off again";
}

TEST_F(LineWalkers, HurtEachOtherLessFromFarAway) {
    StartChains(Walkers(1));
    RunManager(0.2f);
    AIAttribute& boom = *FindAIAttribute(kAttributeRangeBoom);
    const HOBJECT target = Monster(1).m_hObject;
    const struct {
        float distance, range;
        int damage;  // 0: none
    } cases[] = {{0, 100, 100}, {6000, 6000, 50}, {6001, 6000, 0}, {11950, 20000, 0}};
    // The values fit a straight fall to nothing at 12000, whatever the range is: 6000 leaves half
    // of 100. The range itself is inclusive, so 6001 is out. At 11950 about 0.4 remains, which is
    // 0 as a whole number and counts as no hit.
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.distance);
        Place(1, {expected.distance, 0, 0});
        int damage = 0;
        EXPECT_EQ(boom.ComputeFalloffDamage(target, {}, expected.range, 100, damage), expected.damage != 0);
        EXPECT_EQ(damage, expected.damage);
    }
}

TEST_F(LineWalkers, DiveAndRise) {
    StartChains(Walkers(1));
    RunManager(0.2f);
    AIServerObject& boss = Monster(1);
    boss.m_vKindTarget.y = 500;
    boss.m_vKindFloor.y = -200;
    boss.m_fDiveDepthA = 300;
    // The dive goes 300 deep but not below the floor at -200. From 400 it ends at 100; from 0 it
    // would reach -300 and stops at -200. One that starts at -250, already under the floor, stays
    // where it is.
    const struct { float start, end; } cases[] = {{400, 100}, {0, -200}, {-250, -250}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.start);
        boss.m_eSkillPhase = kLineDives;
        boss.m_fDiveStartHeight = expected.start;
        Place(1, {0, expected.start, 0});
        boss.UpdateZumaBossDive();
        // At most two seconds, so a dive that never ends fails the check below instead of hanging
        // the test.
        for (int i = 0; i < 40 && boss.m_bDiving; ++i) {
            Wait(50);
            boss.UpdateZumaBossDive();
        }
        EXPECT_FALSE(boss.m_bDiving);
        EXPECT_EQ(boss.GetPosition().y, expected.end);
    }
}

}  // namespace
