/*
 * Runs rounds of monsters that walk in chains and checks how those chains form, break, close up
 * and end. A test writes control rows, lets time pass with RunManager or Play, and then sets
 * progress, kinds or deaths by hand before it compares the control keys of each chain. The manager
 * owns the chains and the monsters carry their indices, so a split or a meeting shows on both
 * sides. Kinds decide what happens at a gap, and the boss level adds a head whose guards go and
 * return with it.
 */
#include "ai/chains/chains.h"

#include "ai/chains/attributes.h"
#include "data/host_tables.h"
#include "protocol/boss.h"
#include "rules/ai_levels.h"
#include "tests/ai/chains_fixture.h"

namespace {

using Keys = std::vector<std::vector<int>>;

class ChainWalkers : public ChainsFixture {
protected:
    /// With all steps of the monsters themselves.
    void Play(float seconds) {
        // The round clock and the engine advance by the same 50 milliseconds, so waits counted in
        // round time keep pace with the monsters' own steps. Play(1) takes about twenty frames.
        constexpr float kFrame = 0.05f;
        for (; seconds > 0; seconds -= kFrame) {
            g_pRoundMgr->m_fRoundPlayTime += kFrame;
            engine.RunFrame(kFrame);
        }
    }
};

TEST_F(ChainWalkers, SetOffOneBehindTheOther) {
    StartChains(Walkers(3) + Walkers(1, 4, 1));
    RunManager(0.1f);
    EXPECT_EQ(GetChains(), (Keys{{1, 2, 3}})) << "the next wave comes in a second";
    const auto getAnnounced = [&] {
        std::vector<int> keys;
        for (const auto& [index, monster] : Manager().m_mapAIObjects)
            if (dynamic_cast<AIServerObject&>(*monster).m_bAnnounced) keys.push_back(monster->m_nOwnerIndex);
        return keys;
    };
    RunManager(0.3f);
    EXPECT_EQ(getAnnounced(), std::vector{1});
    // The link spacing in the fixture's table is 200. With the first one still about there, the
    // second has to wait.
    Monster(1).m_dLineProgress = 190 - 0.1 * Monster(1).GetMoveSpeed();
    RunManager(0.2f);
    EXPECT_EQ(getAnnounced(), std::vector{1});
    // Far more than one spacing, yet this releases the second alone: the third waits for the
    // second, not for the first.
    Monster(1).m_dLineProgress = 600;
    RunManager(0.2f);
    EXPECT_EQ(getAnnounced(), (std::vector{1, 2}));
    RunManager(1);
    EXPECT_EQ(GetChains(), (Keys{{1, 2, 3}, {4}}));

    // The table gives an entry speed of 300, a base speed of 100 and a boost of 2 seconds. About
    // 1.8 seconds have passed here, and 2.8 after the next run.
    EXPECT_EQ(Monster(2).m_fMoveSpeed, 300);
    RunManager(1);
    EXPECT_EQ(Monster(2).m_fMoveSpeed, 100) << "they are in a hurry at first";

    Manager().SetRound(2);
    EXPECT_EQ(GetKeys(), (std::vector{1, 2})) << "the others would never come";
}

TEST_F(ChainWalkers, BreakWhereOneIsMissing) {
    // What a monster remembers after leaving. With others behind it, chain is the index of the
    // part that now begins there: 1 for key 3, 0 for key 1. With nobody behind, chain is -1, left
    // names the chain it was in, and leave is 1 for the last of several (key 5) or 2 for one that
    // walked alone (key 6).
    const struct {
        int key;
        Keys chains;
        int chain, left, leave;
    } cases[] = {{3, {{1, 2}, {4, 5}, {6}}, 1, -1, -1},
                 {1, {{2, 3, 4, 5}, {6}}, 0, -1, -1},
                 {5, {{1, 2, 3, 4}, {6}}, -1, 0, 1},
                 {6, {{1, 2, 3, 4, 5}}, -1, 1, 2}};
    StartChains(Walkers(5) + Walkers(1, 6, 1));
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.key);
        // Two seconds, because key 6 has a time value of one second and must be there before the
        // split.
        RunManager(2);
        ASSERT_EQ(GetChains(), (Keys{{1, 2, 3, 4, 5}, {6}}));
        AIServerObject& monster = Monster(expected.key);
        Manager().SplitChain(&monster);
        EXPECT_EQ(GetChains(), expected.chains);
        EXPECT_EQ(std::tuple(monster.m_nChainIndex, monster.m_nLeftChainIndex, monster.m_eChainLeave),
                  std::tuple(expected.chain, expected.left, expected.leave));
        Manager().SplitChain(&monster);
        EXPECT_EQ(GetChains(), expected.chains) << "it has left already";
        // Builds the chains anew, since the next case again expects all six in place.
        Manager().Release();
        EXPECT_EQ(GetChains(), Keys{});
        Manager().PrepareMatch();
        Manager().StartRound(0);
    }
}

TEST_F(ChainWalkers, LoseThoseOfOneKindThatMeet) {
    StartChains(Walkers(7));
    CPlayerObj& player = AddPlayer(8, 1);
    const CPlayerObj& loading = AddPlayer(9, 1);
    // This one alone is marked ready; the other player gets no score below.
    g_pRoundMgr->GetRespawnInfo(8)->m_bReady = true;
    RunManager(0.2f);
    for (const int key : {1, 7}) SetKind(key, kAttributeNone);
    for (const int key : {2, 3, 4, 5, 6}) SetKind(key, kAttributeRangeBoom);
    SpreadOut();
    Manager().SplitChain(&Monster(4));
    Slay(Monster(4));
    Manager().CheckGroupGaps(kStart, 1);
    ASSERT_EQ(GetChains(), (Keys{{1, 2, 3}, {5, 6, 7}}));
    // Across the gap stand 3 and 5, both of the exploding kind. The front part turns round and the
    // rear one stands still until they meet.
    EXPECT_EQ(Monster(1).m_nLineDir, 2) << "the same kind on both sides: those in front come back";
    EXPECT_EQ(Monster(5).m_fMoveSpeedRate, 0);

    // A gap of exactly 200, the link spacing, is not yet a meeting. One unit more of progress
    // makes it 199, and then it is.
    Monster(5).m_dLineProgress = Monster(3).m_dLineProgress - 200;
    RunManager(0.1f);
    EXPECT_EQ(GetChains().size(), 2u) << "just too far";
    ForgetMessages();
    Monster(5).m_dLineProgress += 1;
    AIServerObject* const met[] = {&Monster(2), &Monster(3), &Monster(5)};
    for (AIServerObject* const monster : met) monster->m_AIData.fDamageScale = 0.5f;  // that doesn't help them
    // Monster 6 belongs to the run as well, but the cap keeps it from dying with the others.
    Monster(6).StartHitCap(1);
    RunManager(0.1f);
    for (const AIServerObject* const monster : met) EXPECT_FALSE(monster->m_bAlive);
    // Three explosions of 20 take 60, which leaves 40 out of 100.
    for (const int key : {1, 6, 7}) EXPECT_EQ(Monster(key).m_nHealth, 40) << key << " is near three that explode";
    const auto scores = Heard<GAMEPROTO_SC_JUMASCORE>(player, MSG_SC_JUMASCORE_INFO);
    ASSERT_EQ(scores.size(), 1u);
    // The run is 2, 3, 5 and 6. It counts as four although 6 survives.
    EXPECT_EQ(std::tuple(scores[0].m_nCount, scores[0].m_nKind), std::tuple(4, 0));
    EXPECT_EQ(player.m_tScore[kScoreRunKills], 4);
    EXPECT_EQ(loading.m_tScore[kScoreRunKills], 0);
    DamageStruct{.m_fDamageAmount = 10}.Send({}, Monster(6).m_hObject, true);
    EXPECT_EQ(Monster(6).m_nHealth, 30) << "protected from death, and from no other hit";
}

TEST_F(ChainWalkers, CloseTheGapsThatKillsLeave) {
    StartChains(Walkers(7));
    CPlayerObj& player = AddPlayer(8, 1);
    g_pRoundMgr->GetRespawnInfo(8)->m_bReady = true;
    Play(16);
    // Nested so that one kill sets off two meetings. Without 4, the kinds of 3 and 5 match, and 2,
    // 3 and 5 go as a run of three. That leaves 1 facing 6 and 7, which are again three of one
    // kind.
    for (const int key : {1, 4, 6, 7}) SetKind(key, kAttributeNone);
    for (const int key : {2, 3, 5}) SetKind(key, kAttributeBackStep);
    DamageStruct{.m_fDamageAmount = 100}.Send(player.m_hObject, Monster(4).m_hObject, true);
    EXPECT_EQ(GetChains(), (Keys{{1, 2, 3}, {5, 6, 7}}));
    Play(1);
    EXPECT_EQ(GetChains(), (Keys{{1}, {6, 7}})) << "three of a kind have met";
    // Three for the run; the shot that killed monster 4 adds nothing to this score.
    EXPECT_EQ(player.m_tScore[kScoreRunKills], 3);
    Play(3);
    EXPECT_EQ(GetChains(), Keys{}) << "and so have the others";
    EXPECT_EQ(player.m_tScore[kScoreRunKills], 6);
}

TEST_F(ChainWalkers, WaitWhileADeadOneStopsThem) {
    StartChains(Walkers(5));
    RunManager(0.2f);
    SetKind(3, kAttributeStop);
    SpreadOut();
    AIServerObject& dead = Monster(3);
    AIAttribute& stop = *FindAIAttribute(kAttributeStop);
    // The stop ends in two ways: the first pass resolves it, the second lets the time run out. In
    // the second pass the dead one has left its chain already, so that split changes nothing.
    for (const bool isResolved : {true, false}) {
        Manager().SplitChain(&dead);
        stop.Trigger(dead, {});
        EXPECT_EQ(Monster(4).m_fMoveSpeedRate, 0);
        EXPECT_NE(Monster(2).m_fMoveSpeedRate, 0);
        if (isResolved) {
            stop.Resolve(dead);
        } else {
            // No call to Resolve here: after 5.1 seconds the manager has to release the rear part
            // by itself.
            Wait(5100);
            RunManager(0.1f);
        }
        EXPECT_EQ(Monster(4).m_fMoveSpeedRate, 1);
        SetKind(4, kAttributeStop);
    }
    EXPECT_EQ(FindAIAttribute(0), nullptr);
    EXPECT_EQ(FindAIAttribute(6), nullptr);
}

TEST_F(ChainWalkers, AllWalkOnWhenTheNextLevelBegins) {
    for (const int kind : {kAttributeStop, kAttributeBackStep}) {
        SCOPED_TRACE(kind);
        // The tables and points of the first pass still hold, so the second needs no more than a
        // new start of the round.
        if (kind == kAttributeStop)
            StartChains(Walkers(5));
        else
            Manager().StartRound(0);
        RunManager(0.2f);
        SetKind(3, kind);
        SpreadOut();
        AIServerObject& dead = Monster(3);
        Manager().SplitChain(&dead);
        FindAIAttribute(kind)->Trigger(dead, {});
        ASSERT_NE(Monster(4).m_fMoveSpeedRate, 1);
        // The chains are dissolved while some monsters stand still or walk back. Their speed rate
        // and direction must be reset with them, or they would stay that way with no chain left to
        // release them.
        Manager().SetRound(2);
        EXPECT_EQ(GetChains(), Keys{});
        for (const int key : {1, 2, 4, 5}) {
            EXPECT_EQ(Monster(key).m_fMoveSpeedRate, 1);
            EXPECT_EQ(Monster(key).m_nLineDir, 1) << "forward";
        }
    }
}

TEST_F(ChainWalkers, AreRefilledBehindTheirBoss) {
    // Type 77 of key 12 has no monster behind it. Keys 11 and 13 differ in their barrier stage, 1
    // and 2.
    StartChains(Walker("1 20 24 0 0 0") + Walker("11 10 24 0 1 7") + Walker("12 77 24 0 1 7") +
                Walker("13 10 24 0 2 7"));
    GetRoomInfo()->nAILevel = kBossLevel;
    RunManager(1);
    ASSERT_EQ(Manager().GetGroupHead(), &Monster(1));
    EXPECT_EQ(GetChains(), (Keys{{1, 11, 13}})) << "the row without a monster is left out";
    EXPECT_FALSE(Chains().m_bPatternPhase);
    EXPECT_EQ(Monster(13).m_nBarrierStage, 2);

    Monster(1).m_nPhaseValue = 1;
    const AIServerObject* const others[] = {&Monster(11), &Monster(13)};
    Manager().OnHeadPhaseChange();
    EXPECT_TRUE(Monster(1).m_bAlive);
    // The guards die with the change of phase, the head lives on.
    for (const AIServerObject* const other : others) EXPECT_FALSE(other->m_bAlive);
    Monster(1).m_nPrevPhaseValue = 1;
    RunManager(7);
    EXPECT_FALSE(Chains().m_bPatternPhase) << "the second phase has no rows: nobody waits for them";
    EXPECT_NE(Monster(1).m_fMoveSpeedRate, 0);
}

TEST_F(ChainWalkers, ComeAgainWithTheirBossAfterItsEnd) {
    constexpr int kGrinder = 143;
    StartChains(Walker("1 20 24 0 0 0") + Walker("11 10 24 0 1 7") + Walker("12 10 24 0 2 7") +
                Walker("13 10 24 0 1 7") + Walker("50 143 23 0 0 2"));
    SetTable(kAIObjectTypeTable, "id:i ai_kind:i health:i corpse_time:f\n10 1 100 5\n20 2 500 5\n143 1 999 5\n");
    SetTable(kAILevelTable, "map:i stage:i level:i\n1 0 1\n");
    // StartChains has already begun a round with the former tables, so it is begun again after
    // they are replaced.
    Manager().StartRound(0);
    g_pMoveLimitPointManager->Add(1, {.m_vPosition = {0, -300, 0}});
    RunScriptString("JumaGrinderMoveTimePhase1 <- 1000; JumaGrinderRotationPhase1 <- 2.5;");
    GetRoomInfo()->nAILevel = kBossLevel;
    CPlayerObj& player = AddPlayer(8, 1);
    Play(3);
    const Keys all{{1, 11, 12, 13}};
    ASSERT_EQ(GetChains(), all);
    AIServerObject& head = Monster(1);
    EXPECT_TRUE(head.m_bAnnounced) << "its guards have come first";
    // One message for the head and one for each of its three guards; the grinder in row 50 has not
    // come yet.
    EXPECT_EQ(CountHeard(player, MSG_SC_AI_ADD), 4u);

    // Put at the end of the line by hand, which saves the long walk there.
    g_pServer->SetPosition(head.m_hObject, kEndPlace);
    Play(9);
    EXPECT_TRUE(head.m_bRemovedFromMap);
    EXPECT_EQ(GetChains(), all) << "the guards wait";
    Play(2);
    EXPECT_EQ(GetChains(), Keys{{1}}) << "until the grinder comes";
    EXPECT_EQ(Monster(50).m_AIData.nTypeId, kGrinder);
    Play(6);
    EXPECT_FALSE(head.m_bRemovedFromMap);
    // The line starts at x 0, so a positive x shows that the head is walking again and not merely
    // back on the map.
    EXPECT_GT(head.GetPosition().x, 0);
    EXPECT_EQ(GetChains(), all);
}

}  // namespace
