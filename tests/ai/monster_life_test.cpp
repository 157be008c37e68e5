// A monster's life: what the tables make of it, how it appears and dies, and what is left of that in the next life.

#include "ai/level/map_tables.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "protocol/player.h"
#include "rules/ai_levels.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "shell/shell_state.h"
#include "tests/ai/monsters_fixture.h"

namespace {

// Runs monsters through whole lives, from the rows that describe them to the corpse, and checks
// which state ends with a life and which is kept. Tables, respawn points and the level have to be
// ready before the manager runs, because a monster is built from them at the moment it appears.
// RunManager brings the monsters in, while Live runs whole engine frames, in which they move,
// fall, age and die.
class MonsterLife : public MonstersFixture {
protected:
    // Steps of 0.1f don't add up exactly, so the time may be a frame off; expectations need some
    // room around their limits.
    void Live(float seconds) {
        for (float time = 0; time < seconds; time += 0.1f) engine.RunFrame(0.1f);
    }
    // The floor's top is at height 0. The level has to be set before the world starts, and players
    // and monsters belong to that world, so they are added afterwards.
    void StartWorldWithFloor() {
        host::Level level;
        level.boxes = {{{-5000, -20, -5000}, {5000, 0, 5000}}};
        engine.SetLevel("test", std::move(level));
        StartWorld();
    }
    // Both are needed: a monster can be active and still lack the visible flag.
    static bool IsShown(const AIServerObject& monster) {
        return g_pServer->IsActive(monster.m_hObject) &&
               (g_pCommon->Flags(monster.m_hObject, FlagWord::Main) & kFlagVisible) != 0;
    }
};

TEST_F(MonsterLife, LeavesNothingToTheNextOne) {
    // The second row waits 30 seconds and gives another type, one without the extras of the first,
    // so that anything left over from the first life shows.
    StartMonsters(Row("1 1 10 1 2 0") + "  spawn_param 205\n" + Row("2 1 11 1 0 30"));
    SetTable(kAIObjectTypeTable,
             "id:i ai_kind:i health:i corpse_time:f hit_cap:i hit_cap_time:i search_flag:i down_animation:t boss:i "
             "life_time:f kill_all:i\n10 1 100 5 1 4 4 down 1 60 0\n11 1 70 5 0 0 0 \"\" 0 0 0\n");
    SetTable(kMapTable,
             "id:i unused_1..9:i map_rule_type:i search_flag:i\n1\n2\n  map_rule_type 12\n  search_flag 1\n");
    // Has to be there before the manager runs, since a row whose respawn point is missing brings
    // no monster.
    g_pAIRespawnPointManager->AddRespawnPoint(205, {.m_vPosition = {100, 0, 200}, .m_nIndex = 205});
    RunManager(0.1f);
    AIServerObject& monster = Monster(1);
    EXPECT_EQ(monster.m_vRespawnPos.x, 100);
    EXPECT_TRUE(monster.m_bWallNavi);
    EXPECT_FALSE(monster.m_bMobile);
    ASSERT_NE(monster.m_pWeapon, nullptr);
    const std::uint16_t weapon = monster.m_pWeapon->m_nHandle;
    // Set by hand as a mark, to see whether it is still there in the second life.
    monster.m_abHPTriggerDone[1] = true;

    Live(1);
    Slay(monster);
    EXPECT_TRUE(monster.m_bAlive) << "nothing kills it in its first four seconds";
    // Now it is about 5 seconds old, past the 4 seconds of its protection.
    Live(4);
    Slay(monster);
    EXPECT_FALSE(monster.m_bAlive);
    // Long enough for the corpse to go after 5 seconds and for the second row to come due after
    // 30.
    RunManager(31);

    // The same object is used again, and so each field that the new type doesn't set has to be put
    // back.
    ASSERT_EQ(&Monster(2), &monster);
    EXPECT_EQ(monster.m_nHealth, 70);
    EXPECT_EQ(monster.m_fCurrentRange, 100) << "the range of the weapon that it still has";
    EXPECT_FALSE(monster.m_bWallNavi);
    EXPECT_TRUE(monster.m_bMobile);
    EXPECT_FALSE(monster.m_pLifeTimer);
    EXPECT_EQ(monster.m_strDownAnim, "");
    EXPECT_EQ(monster.m_pWeapon->m_nHandle, weapon);
    EXPECT_TRUE(monster.m_abHPTriggerDone[1]) << "a phase comes once";
    // The new type has no protection. That it dies at once shows that the old one wasn't taken
    // along.
    Slay(monster);
    EXPECT_FALSE(monster.m_bAlive);
}

TEST_F(MonsterLife, NeedsAllItsRows) {
    std::vector<std::string> errors;
    // The rows come due one second apart, from 1 to 5. That leaves time to change the tables
    // between them, so that each row fails for a reason of its own.
    StartMonsters(Row("1 1 10 1 0 1") + Row("2 1 10 1 0 2") + Row("3 1 12 1 0 3") + Row("4 1 10 1 0 4") +
                  "  spawn_move_mode 1\n" + Row("5 1 10 1 0 5") + "  spawn_param 77\n");
    SetTable(kAIObjectTypeTable, "id:i ai_kind:i health:i corpse_time:f\n10 1 100 5\n12 1 0 5\n");
    engine.onPrint = [&](PrintLevel level, std::string_view text) {
        if (level == PrintLevel::Error) errors.emplace_back(text);
    };
    const std::string strength = "id:i health_factor:f move_factor:f damage_scale:f\n";
    // Row 1 comes due while this table knows only row 9. The table is repaired before row 2 comes,
    // which then fails at the next one.
    SetTable(kAIStrengthTable, strength + "9 1 1 1\n");
    RunManager(1.5f);
    SetTable(kAIStrengthTable, strength + "1 1 1 1\n");
    SetTable(kAIDataTable, "id:i\n9\n");
    RunManager(1);
    SetTable(kAIDataTable, "id:i\n1\n");
    RunManager(4);
    // The hook writes into a local list, so it has to go before the list does.
    engine.onPrint = {};
    // A missing jump is reported too, but it doesn't keep the fourth monster away as the other
    // faults do.
    EXPECT_EQ(GetKeys(), std::vector{4});
    const auto names = [&](const char* part) {
        return std::ranges::any_of(errors, [=](const std::string& line) { return line.find(part) != line.npos; });
    };
    EXPECT_TRUE(names("control row 1: host table 23 has no row 1")) << testing::PrintToString(errors);
    EXPECT_TRUE(names("control row 2: host table 29 has no row 1")) << testing::PrintToString(errors);
    EXPECT_TRUE(names("control row 3: host table 22 gives no health in row 12")) << testing::PrintToString(errors);
    EXPECT_TRUE(names("control row 5: the level has no respawn point 77")) << testing::PrintToString(errors);
    EXPECT_TRUE(names("control row 4: the level has no jump")) << testing::PrintToString(errors);
    EXPECT_TRUE(Monster(4).UpdateSpawnMovement()) << "it doesn't wait for a jump that never comes";
}

TEST_F(MonsterLife, BeginsWithAnAnimationAndEndsByTheClock) {
    StartMonsters(Row("1 1 10 1 2 0"));
    SetTable(kAIObjectTypeTable,
             "id:i ai_kind:i health:i corpse_time:f spawn_animation:t life_time:f\n10 1 100 5 unknown 4.9\n");
    AddPlayer(8, 1);
    RunManager(0.1f);
    AIServerObject& monster = Monster(1);
    Live(0.5f);
    RunManager(0.1f);
    // Roughly 0.6 seconds have passed, less than the second it waits.
    EXPECT_FALSE(IsShown(monster)) << "a model without that animation waits for a second";
    Live(1.5f);
    EXPECT_TRUE(IsShown(monster));

    // The 3 seconds of the scene still count. Only about 2.7 were lived outside it when the
    // monster dies below, so the scene holds back the end and not the time.
    g_pSShell->m_bEventHold = true;
    Live(3);
    EXPECT_TRUE(monster.m_bAlive) << "a scene stops its clocks";
    g_pSShell->m_bEventHold = false;
    Live(0.5f);
    EXPECT_FALSE(monster.m_bAlive) << "four whole seconds are over";
    EXPECT_EQ(Manager().m_listDeadAI.size(), 1u);
}

TEST_F(MonsterLife, PaysWhoEndsIt) {
    StartMonsters(Row("1 1 10 1 2 0"));
    SetTable(kAIObjectTypeTable,
             "id:i ai_kind:i health:i corpse_time:f kill_reward:i kill_reward_value:f death_notice:i\n"
             "10 1 100 0 2 25.9 1\n");
    CPlayerObj& player = AddPlayer(8, 1);
    RunManager(0.1f);
    AIServerObject& monster = Monster(1);
    // Both are read before the kill, since only the change can be checked.
    const int score = player.m_tScore[kScoreAIKillScore], deaths = g_pRoundMgr->m_TeamTable.GetRoundDeaths(kPlayerTeam);
    const int index = monster.GetAIIndex();
    Live(0.2f);
    ForgetMessages();
    DamageStruct{.m_fDamageAmount = 1000, .m_tWeaponType = 1, .m_eDamageType = kDamageShot, .m_nHitNode = 1}.Send(
        player.m_hObject, monster.m_hObject, true);
    ASSERT_FALSE(monster.m_bAlive);
    const auto told = Heard<GAMEPROTO_SC_PLAYERDIE>(player, MSG_SC_PLAYERDIE);
    ASSERT_EQ(told.size(), 1u);
    // The 25.9 of the table arrive as 25: the part behind the point is cut off.
    EXPECT_EQ(std::tuple(told[0].m_nAIIndex, told[0].m_nAttacker, told[0].m_nRewardKind, told[0].m_nRewardValue,
                         told[0].m_nRewardScore, told[0].m_bAnnounced),
              std::tuple(index, 8, 2, 25, 2, true));
    EXPECT_GE(player.m_tScore[kScoreAIKillScore], score + 25);
    EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundDeaths(kPlayerTeam), deaths + 1);
    // Calls the handler directly for a monster that is already dead; it must neither tell the
    // clients nor pay again.
    monster.OnDeath(&player, {});
    EXPECT_EQ(CountHeard(player, MSG_SC_PLAYERDIE), 1u) << "nobody dies twice";
    // With a corpse time of 0 the next short run of the manager already removes it.
    RunManager(0.2f);
    EXPECT_EQ(GetKeys(), std::vector<int>{}) << "its type leaves no corpse";
}

TEST_F(MonsterLife, MayEndALevelAndTheMatch) {
    StartMonsters(Row("1 1 20 1 2 0") + Row("2 1 10 2 2 0") + Row("3 2 20 1 2 0") + Row("4 2 10 1 2 0"));
    SetTable(kAIObjectTypeTable, "id:i ai_kind:i health:i corpse_time:f kill_all:i\n10 1 100 5\n20 2 500 5 1\n");
    CPlayerObj& player = AddPlayer(8, 1);
    GetRoomInfo()->nAILevel = 1;
    // There is one shared instance, so its owner is cleared before the round manager gets it.
    RoundEndEventAI& levels = RoundEndEventAI::GetInstance();
    levels.m_pOwner = nullptr;
    g_pRoundMgr->SetRoundEndEvent(&levels);
    levels.OnRoundStart();
    g_pRoundMgr->SetRoundTime(100);
    RunManager(0.1f);
    // Only the rows of level 1 are there; rows 3 and 4 wait for level 2.
    ASSERT_EQ(GetKeys(), (std::vector{1, 2}));
    Live(0.5f);
    ForgetMessages();
    // Type 20 has kill_all set, so its death takes the second monster along. Both deaths are told,
    // and with nobody left the level goes up.
    Slay(Monster(1));
    EXPECT_FALSE(Monster(2).m_bAlive);
    EXPECT_EQ(CountHeard(player, MSG_SC_PLAYERDIE), 2u);
    EXPECT_EQ(GetRoomInfo()->nAILevel, 2);

    // Gives the manager time to bring in the monsters of level 2.
    Live(0.5f);
    ASSERT_TRUE(Manager().FindAIObjectByControlKey(3));
    ASSERT_TRUE(Monster(3).m_bAlive);
    ForgetMessages();
    Slay(Monster(3));
    EXPECT_EQ(CountHeard(player, MSG_SC_PLAYERDIE), 2u);
    EXPECT_TRUE(levels.CheckRoundEnd()) << "there is no third level";
    // Nothing is expected of these two seconds but that the world still runs after the match has
    // been decided.
    Live(2);
}

TEST_F(MonsterLife, FallsOutOfABrokenObjectAndJoinsItsPartner) {
    StartMonsters(Row("1 1 10 1 2 0") + "  combine_key 5\n" + Row("2 1 10 1 2 0"));
    StartWorldWithFloor();
    SetTable(kCombinedAITable, "id:i partner:i text:t kind:i\n5 2 together 3\n");
    CPlayerObj& player = AddPlayer(8, 1);
    RunManager(0.1f);
    AIServerObject& monster = Monster(1);
    ForgetMessages();
    // Lifted only after it has appeared, and marked as falling by hand, as if a broken object had
    // let it go.
    g_pServer->SetPosition(monster.m_hObject, {0, 3000, 0});
    monster.m_bSpawnFalling = true;
    // Taken away here so that it shows that landing gives it back.
    monster.m_bMobile = false;
    Live(0.6f);
    const auto joined = Heard<GAMEPROTO_SC_AI_COMBINEDATA>(player, MSG_SC_AI_COMBINE);
    ASSERT_EQ(joined.size(), 1u);
    // The row names the partner by key 2, but the clients are told its index, which is 1, beside
    // the monster's own index 0.
    EXPECT_EQ(std::tuple(joined[0].m_nPartner, joined[0].m_nAIIndex, joined[0].m_nKind), std::tuple(1, 0, 3));
    // It has to be on its way after 0.6 seconds: more than 400 below the start, but still far from
    // the floor.
    EXPECT_LT(monster.GetPosition().y, 2600);
    EXPECT_GT(monster.GetPosition().y, 1000);
    Live(3);
    EXPECT_EQ(CountHeard(player, MSG_SC_DROP_EFFECT_ENABLE), 1u);
    EXPECT_TRUE(monster.m_bMobile);
    EXPECT_FALSE(monster.m_bSpawnFalling);
}

TEST_F(MonsterLife, BeginsInTheAir) {
    // Modes 1 and 3 start at point 4, which leads to point 5; modes 2 and 4 follow the nodes from
    // 50 on.
    const std::string fromPoint = "  spawn_param 4\n", overNodes = "  destination_key 50\n";
    StartMonsters(Row("1 1 10 1 2 0") + fromPoint + "  spawn_move_mode 1\n" + Row("2 1 10 1 2 0") + overNodes +
                  "  spawn_move_mode 2\n" + Row("3 1 10 1 2 0") + fromPoint + "  spawn_move_mode 3\n" +
                  Row("4 1 10 1 2 0") + overNodes + "  spawn_move_mode 4\n");
    SetTable(kAIObjectTypeTable, "id:i ai_kind:i health:i corpse_time:f fly_time:i\n10 1 100 5 500\n");
    std::string places =
        "Aero_AIRespawnPoint\n  Index 4\n  EndPointIndex 5\n  Speed 10\n  Pos 0 800 0\n"
        "AIRespawnPoint\n  Name AIRespawnPoint5\n  Pos 1000 140 0\n";
    // The nodes are 100 apart and each names the next. The last one, at 400, names 55, which
    // doesn't exist, and so the way ends there.
    for (int node = 50; node < 55; ++node)
        places += "AIFlyNode\n  Index " + std::to_string(node) + "\n  NextIndex " + std::to_string(node + 1) +
                  "\n  Pos " + std::to_string((node - 50) * 100) + " 900 500\n";
    host::Level level = host::ParseLevel(places, "test", LinkModule(&SetMasterDatabase, &ObjectDLLSetup).classes);
    level.boxes = {{{-5000, -20, -5000}, {5000, 0, 5000}}};
    engine.SetLevel("test", std::move(level));
    StartWorld();
    CPlayerObj& player = AddPlayer(8, 1);
    Manager().UpdateControlRespawn();
    Manager().SetAnnouncedByValue(0);  // who drops waits for it
    RunFrames();
    RunManager(0.1f);
    Live(0.3f);
    // Both began at a height of 800. After a moment the one that jumps is above it and the one
    // that drops is below.
    EXPECT_GT(Monster(1).GetPosition().y, 800);
    EXPECT_LT(Monster(3).GetPosition().y, 800);
    Live(3);
    // Different ways, but both must stand exactly on the end point, not merely near it.
    for (const int jumper : {1, 3}) EXPECT_EQ(Monster(jumper).GetPosition(), (LTVector{1000, 140, 0}));
    EXPECT_NEAR(VectorDistance(Monster(2).GetPosition(), {400, 900, 500}), 0, 50);
    EXPECT_TRUE(Monster(2).m_bAlive);
    EXPECT_FALSE(Monster(4).m_bAlive) << "its way is its whole life";
    EXPECT_EQ(CountHeard(player, MSG_SC_AI_WALL_NAVI_JUMP), 1u);
    // One for the drop and three for each of the two flyers: 1 + 2 * 3 = 7.
    EXPECT_EQ(CountHeard(player, MSG_SC_FAST_DROP), 7u) << "the drop, and for each flyer two curves and their end";
}

TEST_F(MonsterLife, LeadsToThePlayers) {
    StartMonsters(Row("1 1 10 1 2 0") + "  start_state 2\n  spawn_param 5\n");
    StartWorldWithFloor();
    SetTable(kAIObjectTypeTable, "id:i ai_kind:i health:i corpse_time:f speed:f\n10 1 100 5 300\n");
    SetTable(kAIWeaponTable, "id:i weapon:i attack_range:f chase_range:f sight_range:f\n1 1 150 150 5000\n");
    SetTable(kAIDataTable, "id:i think_interval:i start_move:i can_attack:i scan_interval:i\n1 100 2 1 100\n");
    g_pAIRespawnPointManager->AddRespawnPoint(5, {.m_vPosition = {100, 140, 200}, .m_nIndex = 5});
    CPlayerObj& player = AddPlayer(8, 1);
    player.m_bAlive = true;
    // At the same z as the monster's respawn point, so the walk runs along x and one coordinate is
    // enough to follow it.
    g_pServer->SetPosition(player.m_hObject, {1500, 90, 200});
    RunManager(0.1f);
    Live(3);
    EXPECT_GT(Monster(1).GetPosition().x, 300);
    // At a steady 300 a second it would have come from 100 to about 1000 in 3 seconds. Staying
    // below that shows that it starts slowly.
    EXPECT_LT(Monster(1).GetPosition().x, 1000);
    Live(4);
    // It stops within reach of its weapon, 150, and doesn't walk into the player.
    EXPECT_NEAR(Monster(1).GetPosition().x, 1500, 200);
    EXPECT_EQ(Monster(1).m_Target.m_hObject, player.m_hObject);

    const float from = Monster(1).GetPosition().x;
    g_pServer->SetPosition(player.m_hObject, {-3000, 90, 200});
    // It may take a while to notice, so this waits frame by frame for the first step, at most 100
    // frames.
    for (int i = 0; i < 100 && Monster(1).GetPosition().x == from; ++i) Live(0.1f);
    // Without this a monster that stood still would pass the check below.
    ASSERT_NE(Monster(1).GetPosition().x, from);
    // At full speed 0.3 seconds would carry it 90 units, far beyond the 40 allowed.
    Live(0.3f);
    EXPECT_GT(Monster(1).GetPosition().x, from - 40) << "it sets off as slowly as the first time";
}

TEST_F(MonsterLife, EndsWhenItCan) {
    StartMonsters(Row("1 1 10 1 2 0"));
    // Its life lasts 1 second but its protection 3, so its end comes due at a time when it can't
    // die.
    SetTable(kAIObjectTypeTable,
             "id:i ai_kind:i health:i corpse_time:f life_time:f hit_cap:i hit_cap_time:i\n10 1 100 5 1 1 3\n");
    SetTable(kAIStrengthTable, "id:i health_factor:f move_factor:f damage_scale:f\n1 1 1 0.5\n");
    RunManager(0.1f);
    Live(2);
    Manager().KillAllAIObjects(nullptr, true);
    EXPECT_TRUE(Monster(1).m_bAlive) << "nothing kills it in its first three seconds";
    DamageStruct{.m_fDamageAmount = 10, .m_eDamageType = kDamageShot}.Send({}, Monster(1).m_hObject, true);
    // The hit of 10 is halved to 5. The refused order to die must not leave the scale changed or
    // the protection spent.
    EXPECT_EQ(Monster(1).m_nHealth, 95) << "it is as tough as before";
    Live(2);
    // Nobody touches it again. The end that was put off has to be tried once more when the
    // protection is over.
    EXPECT_FALSE(Monster(1).m_bAlive);
}

}  // namespace
