/*
 * Exercises the registry that gives breakables and doors their roles in matches against monsters:
 * targets, drops, things a boss destroys and bombs. Each test writes a level whose properties
 * assign the roles, then drives the registry directly or by messages and hits. The result shows in
 * an object's place, since a broken one is moved far away instead of being removed. The round
 * manager and the reset lists decide what comes back with a new round.
 */
#include "ai/level/map_object_registry.h"

#include "modes/wave/round_reset_lists.h"
#include "protocol/object_messages.h"
#include "tests/world/level_fixture.h"
#include "world/breakable.h"

namespace {

// Where a broken object with a role waits. Its handle stays good there, so it can be put back.
constexpr LTVector kParked{-10000, -10000, -10000};

/// Breakables with a role in matches against monsters.
class MapObjects : public LevelFixture {
protected:
    // The sender is empty, so the hit belongs to no player and no monster.
    static void Hit(HOBJECT object, float amount) { DamageStruct{.m_fDamageAmount = amount}.Send({}, object, true); }
};

TEST_F(MapObjects, MonstersAttackTheNearestThatStillStands) {
    StartLevel(R"(
Breakable
    Name     Far
    Pos      0 0 500
    Damage1  10
BreakableLink
    Name     Near
    Pos      0 0 -300
    Armor    10
Door
    Name     Gate
    Pos      300 0 0
    Damage   10
    DamageableFlag  "Damageable AI"
BreakableLink
    Name            Closest
    Pos             0 0 100
    Armor           10
    DamageableFlag  "Damageable Player"
)");
    const HOBJECT searcher = Add(0, 0).m_hObject;
    const auto find = [=](float range) {
        return g_pAIMapObjectRegistry->FindNearestAITarget(searcher, range).m_hObject;
    };
    // Closest is only 100 away, but its flag is for players, so monsters pass it over. The next
    // two are both at 300.
    EXPECT_EQ(find(299), HOBJECT{});
    // The range includes its end.
    EXPECT_EQ(find(300), Find("Near")) << "the first of two that are as near";
    Hit(Find("Near"), 10);
    EXPECT_EQ(find(500), Find("Gate"));
    // A target may vanish without being broken. The registry must not answer with it afterwards.
    g_pServer->RemoveObject(Find("Gate"));
    EXPECT_EQ(find(500), Find("Far"));
    // No distance is within NaN, so nothing is found.
    EXPECT_EQ(find(NAN), HOBJECT{});

    // Loading the level again makes new objects, and the registry has to know these. Far searches
    // from its own place and finds itself at distance 0.
    ASSERT_TRUE(engine.LoadWorld("test"));
    ASSERT_TRUE(engine.StartWorld());
    EXPECT_EQ(g_pAIMapObjectRegistry->FindNearestAITarget(Find("Far"), 1).m_hObject, Find("Far"));
}

TEST_F(MapObjects, DropObjectsBreakTogether) {
    StartLevel(R"(
Breakable
    Name                  Cage
    Pos                   0 0 700
    AIDropBreakableIndex  201
    Damage1               10
Breakable
    Name                  OtherCage
    AIDropBreakableIndex  3
)");
    const HOBJECT cage = Find("Cage");
    Hit(cage, 10);
    g_pRoundMgr->m_bDropGoal = true;
    // The goal alone isn't enough: the cage also has to be armed. Until then even hits of its full
    // 10 leave it whole.
    Hit(cage, 10);
    EXPECT_FALSE(g_pRoundMgr->m_bDropBroken);
    g_pServer->SendToObject(Pack(kObjectMessageArm), {}, cage);
    // Once it is armed, any hit will do, even one of 0. OtherCage, which nobody touched, then
    // counts as broken too.
    Hit(cage, 0);
    EXPECT_TRUE(g_pRoundMgr->m_bDropBroken);
    EXPECT_TRUE(g_pAIMapObjectRegistry->IsDropBreakableBroken(3));
    EXPECT_FALSE(g_pAIMapObjectRegistry->IsDropBreakableBroken(1));
    EXPECT_EQ(PlaceOf(cage), kParked);
    // The cage has index 201 and is found under 1. The answer is where it stood in the level, not
    // where it is parked now.
    EXPECT_EQ(g_pAIMapObjectRegistry->GetDropBreakablePosition(1), (LTVector{0, 0, 700}));
}

TEST_F(MapObjects, OfDropsStandAgainInTheNextRound) {
    StartLevel(R"(
Breakable
    Name                  Cage
    Pos                   0 0 700
    AIDropBreakableIndex  3
Breakable
    Name                         Tower
    Pos                          1000 0 0
    AIZumatopBossBreakableIndex  199
)");
    // The second time round shows that a cage put back can be broken again.
    for (int round = 0; round < 2; ++round) {
        g_pAIMapObjectRegistry->AdvanceDropBreakables();
        g_pAIMapObjectRegistry->BreakBossBreakables(199);
        for (const char* const name : {"Cage", "Tower"}) EXPECT_EQ(PlaceOf(Find(name)), kParked);
        g_pRoundMgr->NotifyRegisteredObjectsRoundStart();
        EXPECT_EQ(PlaceOf(Find("Cage")), (LTVector{0, 0, 700}));
        EXPECT_EQ(PlaceOf(Find("Tower")), kParked) << "what a boss has destroyed doesn't";
    }
}

TEST_F(MapObjects, BossesDestroyWhatIsTheirs) {
    StartLevel(R"(
Breakable
    Name                         Tower
    Pos                          1000 0 0
    Dims                         100 100 100
    AIZumatopBossBreakableIndex  199
Breakable
    Name                         HardTower
    Pos                          0 0 1000
    Dims                         50 50 50
    AIZumatopBossBreakableIndex  200
)");
    using Targets = GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_POS;
    // Somebody has to be there to hear the positions and the acknowledgement.
    const HCLIENT client = Join();
    CCharacter& inside = Add(8, 0);
    CCharacter& onFace = Add(9, 0);
    RunFrames();  // clients get to know them
    // Dims reach to both sides of the middle, so the tower ends at x = 1000 + 100 = 1100. A
    // character at 1099 is inside it, and one at exactly 1100 isn't.
    g_pServer->SetPosition(inside.m_hObject, {1099, 0, 0});
    g_pServer->SetPosition(onFace.m_hObject, {1100, 0, 0});

    const auto targets = [&](MessageNumber number) {
        Targets message;
        // The last message counts. With none heard the list stays empty, and the size checks below
        // fail before an element is read.
        std::vector<MessageReader> heard = Heard(client, number);
        if (!heard.empty()) message.Read(heard.back());
        return message.m_Targets;
    };
    g_pAIMapObjectRegistry->SendBossDestroyPositions(client);
    g_pAIMapObjectRegistry->SendHardBossDestroyPositions(client);
    ASSERT_EQ(targets(MSG_SC_JUMA_BOSSDESTROYPOS).size(), 1u);
    EXPECT_EQ(targets(MSG_SC_JUMA_BOSSDESTROYPOS)[0].m_nIndex, 199);
    ASSERT_EQ(targets(MSG_SC_JUMA_BOSSDESTROYPOS_HARD).size(), 1u);

    // The tower's index is 199, but it is not on the hard boss's list, so this call must leave it
    // alone.
    g_pAIMapObjectRegistry->BreakHardBossBreakables(199, true);
    EXPECT_TRUE(Find<Breakable>("Tower").IsActive());
    g_pAIMapObjectRegistry->BreakBossBreakables(199);
    // The second call finds the tower broken already: it sends no further acknowledgement, and the
    // one inside loses 50 health once, not twice.
    g_pAIMapObjectRegistry->BreakBossBreakables(199);
    EXPECT_EQ(PlaceOf(Find("Tower")), kParked);
    EXPECT_EQ(Heard(client, MSG_SC_JUMA_BOSSDESTROYOBJECT_ACK).size(), 1u);
    EXPECT_EQ(inside.m_nHealth, 50);
    EXPECT_EQ(onFace.m_nHealth, 100);
    EXPECT_TRUE(Find<Breakable>("HardTower").IsActive());
}

TEST_F(MapObjects, BombsComeBackInTheirLevel) {
    StartLevel(R"(
Breakable
    Name                  Mine
    Pos                   100 0 0
    Damage1               10
    AIBombBreakableIndex  5
)");
    const HOBJECT mine = Find("Mine");
    // Both are needed: a bomb that is away may differ in its place or only in being hidden.
    const auto isThere = [=] {
        return PlaceOf(mine) == LTVector{100, 0, 0} && (g_pCommon->Flags(mine, FlagWord::Main) & kFlagVisible);
    };
    // The registry is updated by hand after each frame, so the bombs' time passes only in here. At
    // 60 frames a second, 62 frames are just over one second.
    const auto wait = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            RunFrames();
            g_pAIMapObjectRegistry->UpdateBombBreakables();
        }
    };
    GetRoomInfo()->nAILevel = 2;
    // A bomb isn't there from the start. It waits to be armed.
    wait(10);
    EXPECT_FALSE(isThere());
    // The last number is the level for which the bomb is armed, the same as nAILevel above. It
    // appears after a second: not yet at frame 59, but by frame 61.
    g_pAIMapObjectRegistry->ArmBombBreakables(5, 1, 1, 2);
    wait(59);
    EXPECT_FALSE(isThere());
    wait(2);
    EXPECT_TRUE(isThere());
    Hit(mine, 10);
    EXPECT_FALSE(isThere());
    wait(62);
    EXPECT_TRUE(isThere());

    g_pAIMapObjectRegistry->DetonateBombBreakables(true, true);
    EXPECT_TRUE(isThere()) << "it belongs to this level";
    // Now the bomb is of an older level, so it goes, and 120 frames don't bring it back. It has to
    // be armed for level 3 first.
    GetRoomInfo()->nAILevel = 3;
    g_pAIMapObjectRegistry->DetonateBombBreakables(true, true);
    EXPECT_FALSE(isThere());
    wait(120);
    EXPECT_FALSE(isThere());
    g_pAIMapObjectRegistry->ArmBombBreakables(5, 1, 1, 3);
    wait(62);
    EXPECT_TRUE(isThere());

    for (const ObjectMessage next : {kObjectMessageMatchStart, kObjectMessageReset})  // a new round
        g_pServer->SendToObject(Pack(next), {}, mine);
    wait(120);
    EXPECT_FALSE(isThere()) << "no event has armed it yet";
    g_pAIMapObjectRegistry->ArmBombBreakables(5, 1, 1, 3);
    wait(62);
    EXPECT_TRUE(isThere());
}

TEST_F(MapObjects, NoDeathGoesBeforeAllOtherRoles) {
    StartLevel(R"(
Breakable
    Name                  Idol
    NoDeath               1
    AIDropBreakableIndex  3
Breakable
    Name                  Gone
    NoDeath               1
)");
    const auto& idol = Find<Breakable>("Idol");
    CRoundResetLists& lists = CRoundResetLists::GetInstance();
    // The reset lists must bear an object that has been removed before they are used.
    g_pServer->RemoveObject(Find("Gone"));
    g_pAIMapObjectRegistry->AdvanceDropBreakables();
    // Index 3 would make it a drop, but NoDeath wins, and the registry leaves it standing.
    EXPECT_TRUE(idol.IsActive());
    lists.SwitchBreakables(true);
    // All bits are set, so this asks for every kind of damage at once. The switch shuts them all
    // out, and switching back lets them in again.
    EXPECT_FALSE(idol.IsDamageableBy(~0u));
    lists.SwitchBreakables(false);
    EXPECT_TRUE(idol.IsDamageableBy(~0u));
    lists.ResetBreakables();
    EXPECT_FALSE(idol.IsActive());
}

}  // namespace
