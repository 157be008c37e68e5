/*
 * Runs the manager of a match's monsters on small tables of control rows and checks what becomes
 * of them: when a row calls its monsters, what the clients hear, and how dead monsters give their
 * objects back. StartMonsters sets up the rows, RunManager lets the manager's time pass, and
 * RunFrames runs the engine's frames. GetKeys then names the rows whose monsters are there, in the
 * order of their coming, and Monster finds one by its row. Time adds up over the calls within a
 * test, so a changed duration shifts what later lines expect.
 */
#include "ai/manager/object_manager.h"

#include "ai/level/burrow_site.h"
#include "data/sound_bute.h"
#include "protocol/boss.h"
#include "tests/ai/monsters_fixture.h"
#include "tests/support/allocations.h"

namespace {

using Keys = std::vector<int>;

class MonsterRows : public MonstersFixture {
protected:
    // What calls a row, as the third argument of Row. Rows without it come by time.
    static constexpr int kByEvent = 2, kByBurrow = 3, kByTrigger = 6;
};

TEST_F(MonsterRows, CallMonstersByTimeAndAfterDeaths) {
    // Row 2 waits 3 seconds. Row 3 has two monsters, the second of which follows 2 seconds after
    // the first one's death. Row 4 belongs to round 2. Rows 5 and 6 name the rounds 0 and 51 and
    // must not come in round 1, and the time of row 7 is the largest int, which must not wrap
    // round to an early one.
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 1 10 1 0 3") + Row("3 1 10 2 2 0", 2) + Row("4 2 10 1 0 3") +
                  Row("5 0 10 1 2 0") + Row("6 51 10 1 2 0") + Row("7 2 10 1 0 2147483647"));
    RunFrames(1);
    EXPECT_EQ(GetKeys(), (Keys{1, 3}));
    RunManager(3);
    EXPECT_EQ(GetKeys(), (Keys{1, 3, 2}));

    Slay(Monster(3));
    RunManager(1.5f);
    // Counts what the rows of round 1 still have to give of monster 10: row 2 has come by now, so
    // the one left is the second of row 3.
    EXPECT_EQ(Manager().SumRoundRowCounts(1, 10), 1);
    RunManager(2);
    EXPECT_EQ(Manager().SumRoundRowCounts(1, 10), 0) << "the second one of row 3 has come";
    // The newest monster is the last in the map, here the second one of row 3.
    Slay(*Manager().m_mapAIObjects.rbegin()->second);
    RunManager(8);
    EXPECT_EQ(GetKeys(), (Keys{1, 2})) << "that row has no more";

    Manager().SetRound(2);
    // Row 4 waits for 3 seconds. More than 14 have passed since the start, so with a clock for the
    // whole match it would be here at once.
    RunManager(2);
    EXPECT_EQ(GetKeys(), (Keys{1, 2})) << "times count from the change of the round";
    RunManager(2);
    EXPECT_EQ(GetKeys(), (Keys{1, 2, 4}));
    // No row belongs to this round; the manager has to run on without any.
    Manager().SetRound(4711);
    RunManager(1);
}

TEST_F(MonsterRows, OfTheLevelAreTheTargetsOfItsMission) {
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 2 10 1 2 0") + Row("3 0 10 1 2 0", 0, kByEvent));
    RunManager(1);
    Manager().SetRound(2);
    Manager().OnEventStartAIControl(3, false);
    RunManager(5);
    ASSERT_EQ(GetKeys(), (Keys{1, 3, 2}));
    // Monsters 1, 2 and 3 are all of the kind the mission wants, 10. What tells them apart is
    // where they came from: row 2 alone was called by time in the mission's own round.
    BonusLevel mission{.m_nLevel = 2, .m_bActive = true, .m_nKind = BonusLevel::ClearTargets, .m_nTargetId = 10};
    mission.m_nTargetsLeft = 1;
    g_pRoundMgr->m_pBonusLevel = &mission;
    for (const int other : {1, 3}) Slay(Monster(other));
    EXPECT_EQ(mission.m_nTargetsLeft, 1) << "left over from the last level, and called by an event";
    Slay(Monster(2));
    EXPECT_EQ(mission.m_nTargetsLeft, 0);
    // The mission lives on this test's stack, so the manager must let go of it before the test
    // ends.
    g_pRoundMgr->m_pBonusLevel = nullptr;
}

TEST_F(MonsterRows, BeginEachRoundWithoutTheMonstersOfTheLastOne) {
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 1 10 1 0 5") + Row("3 1 10 2 0 5", 0, kByEvent));
    RunManager(1);
    // With true the monster is made but held back: it waits in the deferred list and GetKeys does
    // not show it. StartRound has to empty that list as well as the field.
    Manager().OnEventStartAIControl(3, true);
    EXPECT_EQ(GetKeys(), Keys{1});
    Manager().StartRound(0);
    EXPECT_EQ(GetKeys(), Keys{});
    EXPECT_TRUE(Manager().m_listDeferredAdd.empty());
    RunManager(0.2f);
    EXPECT_EQ(GetKeys(), Keys{1});
}

TEST_F(MonsterRows, AreLeftOutWhenTheirMonsterIsMissing) {
    std::vector<std::string> errors;
    engine.onPrint = [&](PrintLevel level, std::string_view text) {
        if (level == PrintLevel::Error) errors.emplace_back(text);
    };
    StartMonsters(Row("1 1 77 1 2 0") + Row("2 1 30 1 2 0") + Row("3 1 10 1 2 0"));
    // Drops what was printed during the start, so that the counts below are about the manager's
    // attempt to call the rows.
    errors.clear();
    RunManager(1);
    // The callback writes into a local list, so it has to go before that list does.
    engine.onPrint = {};
    EXPECT_EQ(GetKeys(), Keys{3});
    const auto names = [&](const char* part) {
        return std::ranges::count_if(errors, [=](const std::string& line) { return line.find(part) != line.npos; });
    };
    EXPECT_EQ(names("control row 1 "), 1) << testing::PrintToString(errors);
    EXPECT_EQ(names("control row 2 "), 1) << testing::PrintToString(errors);
    EXPECT_EQ(names("host table 22 has no row 77"), 1) << testing::PrintToString(errors);
}

TEST_F(MonsterRows, AreCalledByEventsBurrowsAndTriggers) {
    StartMonsters(Row("1 1 10 2 0 0", 0, kByEvent) + Row("2 1 10 2 0 5", 0, kByTrigger) +
                  Row("3 2 10 2 0 5", 0, kByTrigger) + Row("4 1 10 40 0 0", 0, kByBurrow, 8));
    AIServerObjectManager& manager = Manager();
    RunManager(1);
    EXPECT_EQ(GetKeys(), Keys{});
    // Rows 2 and 3 both wait for trigger 5, but row 3 belongs to round 2. Row 2 could give two
    // monsters and gives one for one call.
    manager.OnTriggerStartAIControl(5);
    manager.OnEventStartAIControl(1, false);
    EXPECT_EQ(GetKeys(), (Keys{2, 1}));
    EXPECT_EQ(manager.m_nLiveAICount, 1);

    // Row 1 has two monsters. The first has come, this call takes the second and holds it back,
    // and the next call finds nothing left.
    manager.OnEventStartAIControl(1, true);
    manager.OnEventStartAIControl(1, false);
    EXPECT_EQ(manager.m_nLiveAICount, 1) << "the row had no monster left";
    AIServerObjectBase* const deferred = manager.FindDeferredAIObjectByControlKey(1);
    ASSERT_NE(deferred, nullptr);
    EXPECT_EQ(GetKeys().size(), 2u);
    // Brings the held monster into play, so it now counts among the keys.
    manager.ToggleDeferredAIObject(deferred->m_hObject);
    EXPECT_EQ(GetKeys().size(), 3u);

    CPlayerObj& player = AddPlayer(8, 1);
    const AIBurrowSite site;
    // Row 4 has 40 monsters and is asked 40 times, so neither the row nor the calls set the limit
    // of 29.
    for (int i = 0; i < 40; ++i) manager.OnBurrowStartAIControl(8, site, &player);
    EXPECT_EQ(manager.m_nBurrowSpawnCount, 29) << "thirty that live are enough";
    manager.OnBurrowStartAIControl(9, site, &player);
}

struct Monsters : MonstersFixture {};

TEST_F(Monsters, AreAnnouncedOnceToEverybody) {
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 1 10 1 0 2"));
    CPlayerObj& first = AddPlayer(8, 1);
    RunManager(0.1f);
    RunFrames(2);
    RunManager(0.5f);
    const auto adds = Heard<GAMEPROTO_SC_AI_ADD>(first, MSG_SC_AI_ADD);
    ASSERT_EQ(adds.size(), 1u);
    EXPECT_EQ(std::tuple(adds[0].m_nAIIndex, adds[0].m_nAIKind, adds[0].m_nMaxHealth), std::tuple(0, 1, 100));

    CPlayerObj& late = AddPlayer(9, 1);
    late.m_bFirstUpdateDone = true;
    UserInfo& user = *GetUserInfoSlot(9);
    user.nTeamNumber = 1;
    // This flag is all that sets the two newcomers apart. Both are told of the monster that is
    // already there, but the default weapon goes to the one who has it.
    user.bJoinedLate = true;
    CPlayerObj& slow = AddPlayer(10, 1);  // in the room from the start
    slow.m_bFirstUpdateDone = true;
    GetUserInfoSlot(10)->nTeamNumber = 1;
    AIServerObject* const waiting = &Monster(1);
    RunManager(0.5f);
    EXPECT_EQ(CountHeard(late, MSG_SC_AI_ADD), 1u);
    EXPECT_EQ(CountHeard(slow, MSG_SC_AI_ADD), 1u);
    EXPECT_EQ(slow.m_anDefaultWeapon[0], -1) << "those are for latecomers";
    EXPECT_EQ(CountHeard(first, MSG_SC_AI_ADD), 0u) << "that was for the other one";
    EXPECT_EQ(late.m_anDefaultWeapon[0], 7);
    EXPECT_EQ(late.m_anDefaultWeapon[1], -1);
    EXPECT_NE(waiting, nullptr);
    // Row 2 comes after 2 seconds and 1.1 have passed, so this brings the second monster.
    RunManager(2);
    RunFrames(2);
    RunManager(0.2f);
    EXPECT_EQ(CountHeard(late, MSG_SC_AI_ADD), 2u) << "the second monster, with all others";
}

TEST_F(Monsters, ComeBackFromTheirPoolAsOthers) {
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 1 10 1 2 0") + Row("3 1 10 1 0 9") + Row("4 1 20 1 0 9"));
    CPlayerObj& player = AddPlayer(8, 1);
    RunManager(0.1f);
    AIServerObject& dead = Monster(1);
    AIServerObject& other = Monster(2);
    // Two references to the monster that dies next, one in another monster and one in the search
    // results. Both must be gone before its object serves again, or they would point to a
    // stranger.
    other.m_SecondTarget.Set(kAITargetMonster, dead.m_hObject);
    Manager().AddToSphereResults(dead.GetAIIndex());
    Slay(dead);
    // The body stays for a while: it is still there after 4.5 seconds and removed by 5.5.
    RunManager(4.5f);
    EXPECT_EQ(CountHeard(player, MSG_SC_AI_REMOVE), 0u);
    RunManager(1);
    const auto removed = Heard<GAMEPROTO_SC_AI_REMOVE>(player, MSG_SC_AI_REMOVE);
    ASSERT_EQ(removed.size(), 1u);
    EXPECT_EQ(removed[0].m_nAIIndex, 0);
    EXPECT_FALSE(other.m_SecondTarget.m_hObject);
    EXPECT_FALSE(g_pServer->IsActive(dead.m_hObject));
    std::vector<AIServerObjectBase*> found;
    // No monster is near this place, so a hit could come just from the number added to the results
    // above.
    EXPECT_FALSE(Manager().FindAIObjectsInSphere(found, {0, 90000, 0}, 1, kFindMonsters));

    // Over 10 seconds have passed now, so rows 3 and 4, which wait for 9, have come. Row 3 gets
    // the freed object, but with index 2, the next after 0 and 1, so that clients do not take it
    // for the dead one.
    RunManager(5);
    EXPECT_EQ(&Monster(3), &dead) << "the same object";
    EXPECT_EQ(Monster(3).GetAIIndex(), 2) << "under a number of its own";
    EXPECT_NE(&Monster(4), &dead);
    EXPECT_EQ(Manager().FindBossAIObject(), &Monster(4));
}

TEST_F(Monsters, AreAllKilledWhenNobodyFightsTheLastOnes) {
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 1 20 1 2 0"));
    RunManager(0.5f);
    Manager().StartKillTimer();
    EXPECT_EQ(GetKeys(), (Keys{1, 2}));
    RunManager(17);
    EXPECT_EQ(GetKeys(), (Keys{1, 2})) << "two are too many";
    Slay(Monster(1));
    // With one monster left the timer works: the monster lives after 9 seconds and is gone after
    // 17.
    Manager().StartKillTimer();
    RunManager(9);
    EXPECT_TRUE(Monster(2).m_bAlive);
    RunManager(8);
    EXPECT_EQ(GetKeys(), Keys{});
}

TEST_F(Monsters, LeaveNothingToTheNextMatch) {
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 1 20 1 2 0") + Row("3 1 10 1 2 0"));
    // The matches end in three ways: the even ones by Release and a new match in the same world,
    // 1, 5 and 9 by Release and a new world, 3 and 7 by a new world alone. Whichever came before,
    // indexes must start at 0 again.
    for (int match = 0; match < 10; ++match) {
        SCOPED_TRACE(match);
        RunManager(0.5f);
        RunFrames(2);
        EXPECT_EQ(GetKeys(), (Keys{1, 2, 3}));
        EXPECT_EQ(Monster(1).GetAIIndex(), 0);
        const HOBJECT old = Monster(2).m_hObject;
        Slay(Monster(3));
        if (match % 4 == 3) {  // the world may end before the people have gone
            StartWorld();
            continue;
        }
        Manager().Release();
        // After Release the manager still runs, but it must not call rows until a match is
        // prepared again.
        RunManager(0.5f);
        EXPECT_EQ(GetKeys(), Keys{});
        EXPECT_EQ(g_pServer->ObjectOf(old), nullptr);
        if (match % 2 == 0) {
            Manager().PrepareMatch();
            Manager().StartRound(0);
        } else {
            StartWorld();
        }
    }
}

TEST_F(Monsters, AreKickedInFrontOfAPlayer) {
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 1 10 1 2 0") + Row("3 1 10 1 2 0") + Row("4 1 10 1 2 0"));
    CPlayerObj& player = AddPlayer(8, 1);
    RunManager(0.1f);
    // Seen from the player at (100, 0, 100): 100 ahead, 101 ahead, 50 to the side and 80 behind. A
    // range of 130 reaches the first and just misses the second; the other two are near enough but
    // outside the angle. The damage of 1000 is far above a monster's health of 100.
    const LTVector places[] = {{100, 0, 200}, {100, 0, 201}, {150, 0, 100}, {100, 0, 20}};
    for (int key = 1; key <= 4; ++key) g_pServer->SetPosition(Monster(key).m_hObject, places[key - 1]);
    g_pServer->SetPosition(player.m_hObject, {100, 0, 100});
    player.m_fRoundKickRange = 130;
    player.m_fRoundKickAngle = 1;
    player.m_fRoundKickDamage = 1000;
    Manager().ApplyRoundKick(&player);
    EXPECT_EQ(player.m_nRoundKickHits, 1);
    EXPECT_FALSE(Monster(1).m_bAlive) << "exactly at the end of the reach, straight ahead";
    EXPECT_TRUE(Monster(2).m_bAlive && Monster(3).m_bAlive && Monster(4).m_bAlive);
}

TEST_F(Monsters, AreThrownFromWhereAClientHasSeenIt) {
    StartMonsters(Row("1 1 10 1 2 0"));
    SetTable(5, "name:t\nAI_3SkillEject\n");
    ASSERT_TRUE(LoadSoundButeTable());
    CPlayerObj& player = AddPlayer(8, 1);
    RunManager(0.1f);
    RunFrames(2);
    RunManager(0.1f);
    AIServerObject& thrown = Monster(1);
    AIServerObject source;
    // The points lie at 10, 20 and so on up to 100, so Socket_3 is the third, at 30. A name
    // without a number means the tenth point for kind 1 and the first for kind 84, and Socket_10
    // splits the same way. Socket_11 is beyond the ten and ends at the first.
    const struct {
        int kind;
        const char* name;
        float point;
    } cases[] = {{1, "Socket_3", 30},   {1, "Socket_", 100},  {1, "", 100},          {1, "Socket_11", 10},
                 {84, "Socket__4", 40}, {84, "Socket__", 10}, {84, "Socket_10", 10}, {1, "Socket_10", 100}};
    for (const auto& expected : cases) {
        source.SetAIKind(expected.kind);
        Manager().QueueEventSpawn(0, &source, &thrown, 45, 1, expected.name);
    }
    // No client has reported its sockets yet, so the throws stay in the queue and nothing is
    // heard.
    Manager().LaunchEventSpawns();
    EXPECT_EQ(CountHeard(player, MSG_SC_PLAY_CATAPULT_SOUND), 0u);

    GAMEPROTO_CS_GET_EVENT_SOCKET report;
    for (std::size_t i = 0; i < 10; ++i) report.m_vSockets[i] = {10.0f * static_cast<float>(i + 1), 0, 0};
    Manager().SetClientParams(report);
    for (const auto& expected : cases) {
        ForgetMessages();
        // Takes one throw from the queue, in the order they were put in, which is why the cases
        // can be walked through again here.
        Manager().LaunchEventSpawns();
        const auto heard = Heard<GAMEPROTO_SC_PLAY_CATAPULT_SOUND>(player, MSG_SC_PLAY_CATAPULT_SOUND);
        ASSERT_EQ(heard.size(), 1u) << "one in each frame";
        EXPECT_NEAR(heard[0].m_vPosition.x, expected.point, 0.1f) << expected.kind << " " << expected.name;
    }

    // Moves the third point absurdly far away. The throw still takes place, but from where the
    // monster stands.
    report.m_vSockets[2] = {1e9f, 0, 0};
    Manager().SetClientParams(report);
    Manager().QueueEventSpawn(0, &source, &thrown, 45, 1, "Socket_3");
    const LTVector place = thrown.GetPosition();
    ForgetMessages();
    Manager().LaunchEventSpawns();
    const auto heard = Heard<GAMEPROTO_SC_PLAY_CATAPULT_SOUND>(player, MSG_SC_PLAY_CATAPULT_SOUND);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_NEAR(heard[0].m_vPosition.x, place.x, 0.1f) << "it would be on its way for hours";
}

TEST_F(Monsters, TakeNoMemoryWhileAPlayerRunsAmongThem) {
    StartMonsters(Row("1 1 10 1 2 0") + Row("2 1 10 1 2 0") + Row("3 1 10 1 2 0"));
    CPlayerObj& player = AddPlayer(8, 1);
    RunManager(0.1f);
    // The player runs along x from 480 at a speed of 500, so 50 in one step. The first monster is
    // 20 ahead of it, the second is out of its own reach, and the third is far from both.
    const LTVector places[] = {{500, 0, 500}, {740, 0, 500}, {1500, 0, 500}};
    for (int key = 1; key <= 3; ++key) g_pServer->SetPosition(Monster(key).m_hObject, places[key - 1]);
    const auto run = [&] {
        Manager().StepBodies(0.1f);
        Manager().QueryBodyGrid({480, 0, 500}, {1, 0, 0}, 500, 0.1f, &player);
    };
    run();
    EXPECT_GT(Monster(1).GetPosition().x, 500);
    EXPECT_GT(Monster(2).GetPosition().x, places[1].x) << "the first one pushes the second";
    EXPECT_EQ(Monster(3).GetPosition(), places[2]);
    // Two runs let the lists grow to their size; from the third on there must be no allocation.
    run();
    EXPECT_EQ(CountAllocations(run), 0);
    // Kills wait in a queue until this call. Emptying it here keeps those of the runs apart from
    // the tackle below.
    Manager().FlushQueuedKills();

    // The monster takes half of any damage, and still has to fall in a single pass.
    Monster(3).m_AIData.fDamageScale = 0.5f;
    ResolveTackleKills(Manager(), places[2], {1, 0, 0}, 500, &player);  // as whoever races with a full gauge
    Manager().FlushQueuedKills();
    EXPECT_FALSE(Monster(3).m_bAlive) << "it is met only once";
}

}  // namespace
