// The sample's matches against monsters.
#include "ai/fight_tools.h"
#include "ai/level/sl_node.h"
#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/skills/phoenix_tornado.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/skill_routines.h"
#include "ai/unarmed_hits.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "nav/nav_mesh_manager.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/fire.h"
#include "protocol/level_events.h"
#include "protocol/movement.h"
#include "protocol/object_messages.h"
#include "protocol/pickups.h"
#include "protocol/presence.h"
#include "protocol/weapon.h"
#include "rules/ai_levels.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/round_end_ai.h"
#include "script/script_host.h"
#include "tests/match/match_player.h"
#include "tests/player/request.h"
#include "tests/support/allocations.h"
#include "tests/support/ground.h"
#include "tests/support/hostile_messages.h"
#include "world/door.h"

#include <regex>
#include <set>

namespace {

// Plays the sample's matches against monsters, to their end or up to a chosen moment, and checks
// levels, bosses, messages, repeatability and memory. RunFrame moves the server and the made-up
// players, while engine.RunFrame leaves the players still, which tests use to read messages before
// they are gone. Derived fixtures start a boss's skill, count allocations or put their own tables
// and worlds in place, which they do before Begin. Matches that are ordered again start from the
// same clock and seeds, so their stories can be compared line by line.
class MonsterMatch : public MatchPlayer {
protected:
    void Begin(const std::string& name, std::size_t players = 5) {
        Describe(name);
        // Users with the highest slots go first, until no more than `players` are left.
        auto& users = description.room.users;
        while (users.size() > players) users.erase(std::prev(users.end()));
        StartServer(description.room.gameType);
        OrderDescribed();
    }
    void OrderAgain(bool loadsWorld) {
        match->End();
        ForgetMessages();
        story.clear();
        // Clock and seeds go back to the start before the order. Without that the next match would
        // take another course, and ExpectSameStory couldn't compare it.
        engine.clock = {};
        SRand(1);
        SeedRandom(1);
        description.mapOptions.loadWorld = loadsWorld;
        OrderDescribed();
    }
    /// What is told of the same match, whatever was before.
    std::vector<std::string> PlayAgain(bool loadsWorld = true) {
        OrderAgain(loadsWorld);
        EXPECT_TRUE(RunToEnd(900)) << LastLines(story);
        return story;
    }
};

TEST_F(MonsterMatch, IsWonWithItsLastLevel) {
    Begin("monsters");
    ASSERT_TRUE(RunToEnd(300)) << LastLines(story);
    EXPECT_TRUE(match->WentWell());
    for (const char* const part :
         {"Level 2", "Level 3", " kills a hound", " with the Claws", "Team 1 has won the round"})
        EXPECT_TRUE(WasTold(part)) << part << " is missing in " << LastLines(story);
}

TEST_F(MonsterMatch, IsLostWhenTheTimeIsOver) {
    Begin("monsters-hard");
    ASSERT_TRUE(RunToEnd(300)) << LastLines(story);
    EXPECT_TRUE(WasTold(" with the Claws") && WasTold("The monsters have won the round")) << LastLines(story);
}

TEST_F(MonsterMatch, BeginsWithTheFirstLevelAgainAfterALostRound) {
    Describe("monsters");
    description.room.rounds = 2;
    StartServer(description.room.gameType);
    OrderDescribed();
    Run(10);
    // A copy, because the room's info changes in place with each level.
    const RoomInfo first = *GetRoomInfo();
    ASSERT_FALSE(RoundEndEventAI::GetInstance().AdvanceLevel(2));
    Run(5);
    // Shows that the level has changed the goal; otherwise finding the first goal again later
    // would prove nothing.
    EXPECT_NE(GetRoomInfo()->nGoal, first.nGoal);
    CCharacter& player = *g_pCharacterMgr->GetCharacter(kFirstAIModeSlot);
    // Lives, score and the flag are spoilt on purpose, so that the new round has something to put
    // right.
    player.m_nBaseLife = 0;
    player.m_tScore[kScoreAIStartRound] = 2;  // he has come in that level
    g_pRoundMgr->m_bDropBroken = true;        // its mission had begun with that
    // The index that the next monster will get. If it is 12, a monster with 11 has survived from
    // the lost round and fails the check below.
    const int lastOfThem = g_pAIServerObjectManager->m_nNextAIIndex;
    g_pRoundMgr->EndRound({.m_nRoundWinner = 0});
    Run(7);
    ASSERT_TRUE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_EQ(GetRoomInfo()->nAILevel, 1);
    EXPECT_EQ(GetRoomInfo()->nGoal, first.nGoal);
    EXPECT_EQ(GetRoomInfo()->fRoundTime, first.fRoundTime);
    EXPECT_EQ(player.m_nBaseLife, first.nBaseLife);
    for (const auto& [index, monster] : g_pAIServerObjectManager->m_mapAIObjects) EXPECT_GE(index, lastOfThem);
    const auto report = NewGameEndReport();
    FillReportSlot(*report, kFirstAIModeSlot);
    EXPECT_EQ(report->m_nAIRounds[kFirstAIModeSlot], 0);
}

TEST_F(MonsterMatch, HasTheWeaponForTheBossAlsoForWhoIsDeadWhenHeComes) {
    constexpr int kWeapon = 7;
    // Three levels for map 11, which differ only in their last columns: the first two give no
    // special weapon, level 31 gives weapon 7 with a time of 40 and a chance of 100.
    engine.SetTable(
        kAILevelTable,
        host::ParseHostTable("map:i stage:i level:i kill_quota:i base_life:i time_limit:i revive_wait:i "
                             "start_point_0..4:i ammo_rate:f special_weapon_time:i special_weapon_chance:f "
                             "special_weapon:i\n11 0 1 99 9 600 30 0 1 2 3 4 1 0 0 0\n"
                             "11 0 30 99 9 600 30 0 1 2 3 4 1 0 0 0\n11 0 31 99 9 600 30 0 1 2 3 4 1 40 100 7\n",
                             "27"));
    Begin("monsters", 2);
    Run(5);
    const auto get = [](int slot) { return dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot)); };
    CPlayerObj *const dead = get(kFirstAIModeSlot), *const living = get(kFirstAIModeSlot + 1);
    ASSERT_TRUE(dead && living && dead->IsAlive() && living->IsAlive());
    const auto hasIt = [](const CPlayerObj& player) {
        const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(kTargetSlotPrimary));
        return weapon && weapon->m_nWeaponId == kWeapon;
    };
    const auto die = [](CPlayerObj& player) { ApplyArenaHit({}, player.m_hObject, 5000); };
    die(*dead);
    ASSERT_FALSE(dead->IsAlive());
    ASSERT_FALSE(RoundEndEventAI::GetInstance().AdvanceLevel(kBossLevel));
    EXPECT_TRUE(hasIt(*living));
    // He has up to 20 seconds to come back, and then one more in which the weapon can reach him.
    for (int second = 0; second < 20 && !dead->IsAlive(); ++second) Run(1);
    Run(1);
    ASSERT_TRUE(dead->IsAlive());
    EXPECT_TRUE(hasIt(*dead));
    Run(4);  // he is protected at first
    die(*dead);
    ASSERT_FALSE(dead->IsAlive());
    for (int second = 0; second < 20 && !dead->IsAlive(); ++second) Run(1);
    Run(1);
    EXPECT_FALSE(hasIt(*dead)) << "it was for one life";
    // Together with the seconds that have already passed, this is longer than the 40 of the table.
    Run(40);
    EXPECT_FALSE(hasIt(*living)) << "its time is over";
}

TEST_F(MonsterMatch, LeadsFromBossToBoss) {
    Begin("boss-arena");
    std::map<std::string, std::set<int>> phases, directions;  // of each boss
    for (float time = 0; time < 900 && !match->IsOver(); time += kFrame) {
        RunFrame();
        bool isBearDead = false, livesAPart = false;
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects) {
            const auto* const boss = dynamic_cast<const AIServerObjectEx*>(object);
            ASSERT_NE(boss, nullptr);
            if (boss->m_bBossHP) phases[boss->m_strTypeName].insert(boss->m_nPhase);
            // Tenths of the yaw, cut to whole numbers: 0.57 becomes 5. Small tremors thus mostly
            // count as one direction.
            directions[boss->m_strTypeName].insert(TruncateToInt32(QuaternionToEuler(boss->GetRotation()).yaw * 10));
            isBearDead |= boss->HasTypeName("BigBear") && !boss->m_bAlive;
            livesAPart |= !boss->m_bBossHP && boss->m_bAlive;
        }
        // Checked in every frame: once BigBear is dead, nothing without m_bBossHP may be alive.
        // His part has to go with him, before the next boss comes with parts of its own.
        ASSERT_FALSE(isBearDead && livesAPart);
    }
    EXPECT_TRUE(match->IsOver() && match->WentWell() && WasTold(" with the Claws") &&
                WasTold("Team 1 has won the round"))
        << LastLines(story);
    // Phases 1 and 3 have to be seen of each boss; phase 2 isn't asked for.
    for (const char* const boss :
         {"MechanicalDevice", "PoisonScorpion", "ArmoredEngineer", "Assassin", "BigBear", "Phoenix"})
        EXPECT_TRUE(phases[boss].contains(1) && phases[boss].contains(3)) << boss;
    EXPECT_GT(directions["Assassin"].size(), 3u) << "he looks where he walks";
}

class BossFight : public MonsterMatch {
protected:
    /// The boss of that level uses the skill; a player stands beside him.
    void Fight(int level, std::string_view name, int skill) {
        Begin("boss-arena");
        Run(10);
        ASSERT_FALSE(RoundEndEventAI::GetInstance().AdvanceLevel(level));
        // The boss comes some time after his level has begun.
        Run(6);
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
            if (auto* const one = dynamic_cast<AIServerObjectEx*>(object); one && one->HasTypeName(name)) boss = one;
        ASSERT_NE(boss, nullptr);
        player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(kFirstAIModeSlot));
        ASSERT_NE(player, nullptr);
        // Ends what he has started by himself in the meantime, before the wanted skill is used.
        boss->m_pSkillList->EndActiveSkills();
        Skill* const used = boss->m_pSkillList->GetSkill(static_cast<std::uint32_t>(skill));
        ASSERT_TRUE(used && boss->UseSkill(used));
    }

    // Both objects belong to the server; Fight only looks them up.
    AIServerObjectEx* boss = nullptr;
    CPlayerObj* player = nullptr;
};

TEST_F(BossFight, AssassinHurtsWhoIsInReachOfHisBladeNowAndThen) {
    Fight(4, "Assassin", kSkillAssassinSpinAttack);
    // Enough health to survive every blow, so that the loss can be measured at the end.
    player->m_nMaxHealth = player->m_nHealth = 1000;
    boss->m_AIData.nAttackDamage = 0;  // what he does beside it
    for (int frame = 0; frame < 150; ++frame) {
        // Put back beside him in each frame, 150 units away, so that neither a push nor the boss's
        // own steps take him out of reach.
        g_pServer->SetPosition(player->m_hObject, boss->GetPosition() + LTVector{150, 0, 0});
        engine.RunFrame(kFrame);
    }
    EXPECT_LT(player->m_nHealth, 1000);
    // In 150 frames, or 2.5 seconds, at most six blows of 10 may land: he ends with 940 to 999.
    EXPECT_GE(player->m_nHealth, 1000 - 6 * 10);
}

TEST_F(BossFight, BearTakesAlongAlsoAWeaponThatIsStillProtected) {
    Fight(5, "BigBear", kSkillBigBearRoar);
    // The last living monster that isn't marked with m_bBossHP, or null if there is none.
    const auto findPart = [] {
        AIServerObject* found = nullptr;
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
            if (object->m_bAlive && !object->m_bBossHP) found = dynamic_cast<AIServerObject*>(object);
        return found;
    };
    ASSERT_NE(findPart(), nullptr);
    findPart()->StartHitCap(1);
    boss->KillSelf();
    ASSERT_FALSE(boss->m_bAlive);
    // Right after the boss's death the part still lives, so it is the 90 frames that follow, 1.5
    // seconds, in which it has to go.
    EXPECT_NE(findPart(), nullptr);
    for (int frame = 0; frame < 90; ++frame) engine.RunFrame(kFrame);
    EXPECT_EQ(findPart(), nullptr);
}

TEST_F(BossFight, PhoenixChoosesAmongAllItsSkills) {
    Fight(6, "Phoenix", kSkillBossPhoenixBreath);
    boss->m_pSkillList->EndActiveSkills();
    boss->m_bSkillLock = true;  // it uses none while they cool down
    // Time for the skills to cool down, as ChooseSkill has to find all three ready.
    Run(6);
    std::set<std::uint32_t> chosen;
    // ChooseSkill is only asked and nothing is used, so no skill starts to cool down again. If the
    // three were equally likely, the chance that 100 draws leave one out would be about 3 *
    // (2/3)^100, practically none.
    for (int i = 0; i < 100; ++i)
        if (const Skill* const skill = boss->m_pSkillList->ChooseSkill()) chosen.insert(skill->m_nType);
    EXPECT_EQ(chosen,
              (std::set<std::uint32_t>{kSkillBossPhoenixBreath, kSkillBossPhoenixFeather, kSkillBossPhoenixTornado}));
}

struct PhoenixTornado : BossFight {
    void SetUp() override {
        Fight(6, "Phoenix", kSkillBossPhoenixTornado);
        phoenix = dynamic_cast<const ArenaPhoenix*>(boss);
        ASSERT_NE(phoenix, nullptr);
        // At most 20 seconds. The player is set on a node with a tornado again and again until it
        // holds him.
        for (int frame = 0; frame < 1200 && !player->m_bHeldByTornado; ++frame) {
            // The last node with a tornado is taken. Without one, `node` keeps its former value,
            // or -1 if none has been seen yet.
            for (int i = 0; i < kPhoenixNodes; ++i)
                if (phoenix->HasTornadoOnNode(i)) node = i;
            if (node != -1) g_pServer->SetPosition(player->m_hObject, GetSLNodeObject(node)->GetPosition());
            engine.RunFrame(kFrame);
        }
        // The tests below rely on both: he is held, and the tornado is still on that node.
        ASSERT_TRUE(player->m_bHeldByTornado && phoenix->HasTornadoOnNode(node));
    }
    const ArenaPhoenix* phoenix = nullptr;
    int node = -1;
};

TEST_F(PhoenixTornado, LetsGoOfWhoDies) {
    ApplyArenaHit(boss->m_hObject, player->m_hObject, 5000);
    ASSERT_FALSE(player->m_bAlive);
    EXPECT_FALSE(player->m_bHeldByTornado || phoenix->HasTornadoOnNode(node));
}

TEST_F(PhoenixTornado, LeavesNobodyAnotherBag) {
    // The pointer is kept, so even an equal weapon from the bag would be noticed.
    const CWeapon* const held = player->m_pWeapon;
    Send(player->m_hClient, Pack(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0}));
    EXPECT_EQ(player->m_pWeapon, held);
    EXPECT_TRUE(player->m_bModeWeapon);
}

TEST_F(MonsterMatch, IsLostToABossWhenTheTimeIsOver) {
    Begin("boss-arena-hard");
    ASSERT_TRUE(RunToEnd(600)) << LastLines(story);
    EXPECT_TRUE(WasTold(" with the Claws") && WasTold("The monsters have won the round")) << LastLines(story);
}

TEST_F(MonsterMatch, HasItsBossesAlsoAfterAnotherMapOnThisLevel) {
    Begin("monsters");
    Run(12);
    description.map = 39;
    OrderAgain(true);
    // Up to 12 seconds, until the first monster of the new map is there.
    for (int second = 0; second < 12 && g_pAIServerObjectManager->m_mapAIObjects.empty(); ++second) Run(1);
    const auto& monsters = g_pAIServerObjectManager->m_mapAIObjects;
    // Just the boss: nothing is left of the other map's monsters, and none of them comes here.
    ASSERT_EQ(monsters.size(), 1u);
    const auto* const boss = dynamic_cast<const AIServerObjectEx*>(monsters.begin()->second);
    EXPECT_TRUE(boss && boss->HasTypeName("MechanicalDevice"));
}

/// Each map as if the other one had never been, whether or not the world is to be loaded.
TEST_F(MonsterMatch, TakesTurnsBetweenTheBossArenaAndAPlainMap) {
    constexpr std::int16_t kPlain = 11, kArena = 39;
    // Map and whether its world is loaded anew. The order has each map after itself and after the
    // other one, with and without loading.
    constexpr std::pair<std::int16_t, bool> kMatches[] = {
        {kArena, false}, {kArena, false}, {kArena, false}, {kPlain, false}, {kPlain, false},
        {kArena, true},  {kArena, false}, {kPlain, true},  {kPlain, false}, {kArena, false}};
    struct Left {
        std::set<std::size_t> objects;
        std::vector<std::string> story;  ///< of the first one
    };
    std::map<std::pair<std::int16_t, bool>, Left> left;
    Begin("monsters");
    Run(20);  // it ends in the middle of a fight
    for (const auto& [map, loadsWorld] : kMatches) {
        SCOPED_TRACE(testing::Message() << map << " " << loadsWorld);
        // The world stays only if the map is the same as before and no loading is asked for. The
        // first match on 39 follows another map and counts as a new world, the second as the same
        // one.
        const bool isSameWorld = std::exchange(description.map, map) == map && !loadsWorld;
        // Ten matches fall into four groups, by map and by new or kept world. Only matches of one
        // group have to be equal.
        Left& of = left[{map, isSameWorld}];
        PlayAgain(loadsWorld);
        // The first match of a group sets the model, and is then compared with itself.
        if (of.story.empty()) of.story = story;
        ExpectSameStory(story, of.story);
        EXPECT_TRUE(match->WentWell() && WasTold("Team 1 has won the round")) << LastLines(story);
        match->End();
        RunFrame();
        EXPECT_TRUE(g_pAIServerObjectManager->m_mapAIObjects.empty());
        EXPECT_TRUE(g_pAIServerObjectManager->m_listDeferredAdd.empty());
        // Counted after the end of the match. A set with more than one number means that some
        // match has left objects behind or taken some away.
        of.objects.insert(engine.objects.All().size());
    }
    for (const auto& [match, of] : left) {
        SCOPED_TRACE(testing::PrintToString(match));
        EXPECT_EQ(of.objects.size(), 1u) << testing::PrintToString(of.objects);
    }
}

/// Whatever class it has, and whatever has killed it.
TEST_F(MonsterMatch, GoesOnWhenABossWithoutAClassIsDead) {
    // The class name in row 4 is replaced before the match is ordered, so the monster is made from
    // the changed table.
    const std::string types = ReadFile("sample/tables/022_ai_object_types.txt");
    engine.SetTable(kAIObjectTypeTable,
                    host::ParseHostTable(std::regex_replace(types, std::regex("4 MechanicalDevice"), "4 \"\""), "22"));
    Begin("boss-arena");
    Run(12);
    const AIServerObject* const boss = g_pAIServerObjectManager->FindBossAIObject();
    // It still counts as the boss, but isn't an AIServerObjectEx. Without this check the test
    // could pass with the usual class.
    ASSERT_TRUE(boss && !dynamic_cast<const AIServerObjectEx*>(boss));
    g_pAIServerObjectManager->KillAllAIObjects(nullptr, true);
    Run(1);
    EXPECT_EQ(RoundEndEventAI::GetInstance().GetCurrentLevel(), 2);
}

TEST_F(MonsterMatch, OneDeathEndsOneLevel) {
    const std::string types = ReadFile("sample/tables/022_ai_object_types.txt");
    // Each type with ai_kind 1 now also takes all others along when it dies.
    engine.SetTable(
        kAIObjectTypeTable,
        host::ParseHostTable(std::regex_replace(types, std::regex("ai_kind 1 "), "kill_all 1  ai_kind 1 "), "22"));
    Begin("monsters");
    std::vector<AIServerObject*> ending;
    // Looks once a second, for a minute at most, until two such monsters live at the same time.
    // The list is made anew each time, as pointers to earlier monsters may no longer hold.
    for (int seconds = 0; seconds < 60 && ending.size() < 2; ++seconds) {
        Run(1);
        ending.clear();
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
            if (auto* const monster = dynamic_cast<AIServerObject*>(object);
                monster->m_bAlive && monster->m_bKillAllOnDeath)
                ending.push_back(monster);
    }
    ASSERT_GE(ending.size(), 2u);
    const int level = RoundEndEventAI::GetInstance().GetCurrentLevel();
    DamageStruct hit{.m_fDamageAmount = 99999, .m_tWeaponType = kScriptedHit, .m_eDamageType = kDamageUnscaled};
    // The second one dies by the first one's death and would end a level, too. If both counted,
    // the level would go up by 2.
    ending[0]->ApplyDamage({}, hit);
    EXPECT_FALSE(ending[1]->m_bAlive) << "all die with it";
    EXPECT_EQ(RoundEndEventAI::GetInstance().GetCurrentLevel(), level + 1);
    EXPECT_EQ(g_pAIServerObjectManager->m_nLiveAICount, 0) << "none of the new level is dead";
}

TEST_F(MonsterMatch, GoesOnWithoutItsMeshes) {
    // Written before Begin, so that the match finds these files when it loads its navigation.
    for (const char* const file : {"quarry.obj.nav", "quarry.obj.nav5"}) WriteFile(file, "no ground");
    Begin("monsters");
    EXPECT_EQ(CountLogged("Navigation: Quarry.obj.nav is cut"), 1);
    Run(30);
    EXPECT_TRUE(WasTold(" kills a hound")) << LastLines(story);
}

TEST_F(MonsterMatch, HasMonstersThatWaitBeforeAGateUntilItOpens) {
    // Two boxes close the quarry at z = 0 but for a gap from x = -300 to 300. The door fills it,
    // as its Dims count from its middle, and its height of 0 to 400 is that of the boxes. It opens
    // upwards by 400 at a speed of 400.
    const std::string level = ReadFile("sample/worlds/quarry.txt") + R"(
box  -2500 0 -20  -300 400 20
box    300 0 -20  2500 400 20
Door
    Name                 Gate
    Pos                  0 200 0
    Dims                 300 200 5
    OpenType             Trigger(OnOff)
    MaxOpenSliding       400
    SlidingVelocity      0 400 0
    IndexForAINavigator  3
)";
    WriteFile("quarry.txt", level);
    Begin("monsters");
    // The navigation is loaded again from the changed level, as the sample's mesh knows nothing of
    // the gate.
    LoadNavigation(*g_pNavMeshManager, level);
    // They come from the north, and the players are in the south.
    const auto countBefore = [](float z) {
        return std::ranges::count_if(g_pAIServerObjectManager->m_mapAIObjects, [z](const auto& entry) {
            LTVector position;
            g_pServer->GetPosition(entry.second->m_hObject, position);
            return entry.second->IsAlive() && position.z < z;
        });
    };
    for (int second = 0; second < 60; ++second) {
        Run(1);
        ASSERT_EQ(countBefore(0), 0) << second;
    }
    // With nobody beyond 0 and somebody below 500, they have come near the gate and wait there.
    EXPECT_GT(countBefore(500), 0) << "they came as far as they could";

    MessageWriter open = Pack(kObjectMessageUse);
    open.WriteBits(Door::kOpening, 8);
    g_pServer->SendToObject(open, {}, g_pServer->FindObjects("Gate").at(0));
    // Ends as soon as the first one is through, after a minute at the latest.
    for (int second = 0; second < 60 && countBefore(0) == 0; ++second) Run(1);
    EXPECT_GT(countBefore(0), 0);
}

TEST_F(MonsterMatch, GoesLikeTheOnesBeforeAndLeavesNothingBehind) {
    Begin("monsters");
    Run(20);  // it ends in the middle of a fight
    // The first match was broken off, so this one is the first that is told to its end.
    const std::vector<std::string> second = PlayAgain();
    EXPECT_TRUE(WasTold(" kills a hound"));
    // In the world of the match before, and in a new one.
    const std::vector<std::string> stories[] = {PlayAgain(false), PlayAgain()};
    ExpectSameStory(stories[true], second);
    std::size_t objects[2] = {}, bytes[2] = {};
    // Odd numbers keep the world and even ones load it. 5 and 6 set the measure for their kind,
    // and 7 to 10 have to match it exactly.
    for (int played = 5; played <= 10; ++played) {
        SCOPED_TRACE(played);
        const bool loadsWorld = played % 2 == 0;
        ExpectSameStory(PlayAgain(loadsWorld), stories[loadsWorld]);
        match->End();
        RunFrame();
        ForgetMessages();
        // Assigning an empty one gives the memory back, whereas clear() may keep it. What the test
        // holds itself would otherwise be in the count of live bytes.
        log = {};
        story = {};
        EXPECT_TRUE(g_pAIServerObjectManager->m_mapAIObjects.empty());
        if (played <= 6) {
            objects[loadsWorld] = engine.objects.All().size();
            bytes[loadsWorld] = CountLiveBytes();
        }
        EXPECT_EQ(engine.objects.All().size(), objects[loadsWorld]);
        EXPECT_EQ(CountLiveBytes(), bytes[loadsWorld]);
    }
}

/// The sets of the sample that hold one of each kind.
TEST_F(MonsterMatch, EndsAlsoWhenTheyUseAllSkills) {
    constexpr int kFirstSet = 101;
    Begin("monsters-hard");
    Run(10);
    // The last living monster that has fully come, or null if there is none at the moment.
    const auto findMonster = [] {
        AIServerObject* found = nullptr;
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
            if (object->m_bAlive && object->m_bSpawned) found = dynamic_cast<AIServerObject*>(object);
        return found;
    };
    std::set<std::uint32_t> used;
    const HostTable& sets = *g_pServer->GetHostTable(kSkillSetTable);
    // Goes on until an id has no row, so the sets need consecutive numbers.
    for (int set = kFirstSet; sets.FindRowById(set); ++set) {
        for (int place = 0; place < 4; ++place) {
            // Columns 5 to 8 hold the four skills of a set; 0 is an empty place.
            const int skillId = sets.FindRowById(set).Int(5 + place);
            if (skillId == 0) continue;
            SCOPED_TRACE(skillId);
            // Up to 30 seconds for the next monster, as the former one may have died.
            for (int frame = 0; frame < 1800 && !findMonster(); ++frame) RunFrame();
            AIServerObject* const monster = findMonster();
            ASSERT_NE(monster, nullptr);
            monster->SetSkillSet(set);
            // Ids in the table are higher by 100 than those of the skill list: 107 in the table is
            // skill 7 here.
            Skill* const skill = monster->m_pSkillList->GetSkill(static_cast<std::uint32_t>(skillId - 100));
            ASSERT_NE(skill, nullptr);
            // A monster may refuse a skill, for instance one it can't use just now. That is no
            // failure, but at least 20 different ones have to be used in all.
            if (monster->UseSkill(skill)) used.insert(skill->m_nType);
            Run(1.5f);
        }
    }
    EXPECT_GE(used.size(), 20u);
    ASSERT_TRUE(RunToEnd(300)) << LastLines(story);
    EXPECT_TRUE(match->WentWell());
    // Matches by the beginning of the line, so complaints about tables 30 to 39 count as well as
    // those about table 3.
    EXPECT_TRUE(std::ranges::none_of(log, [](const std::string& line) { return line.starts_with("Host table 3"); }))
        << LastLines(log);
}

class HostileMonsterMatch : public MonsterMatch, public testing::WithParamInterface<const char*> {};

TEST_P(HostileMonsterMatch, ComesToItsEndWhateverAClientSends) {
    constexpr std::size_t kAttacker = 4;
    Begin(GetParam());
    HostileMessages messages(Seed());
    const host::MadeUpPlayer& attacker = Player(kAttacker);
    for (float time = 0; time < 900 && !match->IsOver(); time += kFrame) {
        RunFrame();
        // Up to three messages a frame, about 180 a second, built with what the server has told
        // about his slot.
        for (int i = 0; i < 3 && attacker.IsInside() && !attacker.WasThrownOut(); ++i)
            engine.ReceiveFromClient(attacker.Client(), messages.Next(GetKnowledge(attacker.Who().slot)));
        // Thrown out or not, he comes back as long as the match runs, so the messages don't stop
        // early.
        if (!attacker.IsInside() && !match->IsOver()) Player(kAttacker).Enter();
    }
    EXPECT_TRUE(match->IsOver()) << LastLines(story);
    EXPECT_TRUE(WasTold("Team 1 has won")) << "as without him" << LastLines(story);
    // Only players 0 to 3 are checked: he may be thrown out, but nobody else because of him.
    for (std::size_t player = 0; player < kAttacker; ++player)
        EXPECT_FALSE(WasTold(Player(player).Who().name + " was thrown out"));
}

INSTANTIATE_TEST_SUITE_P(Sample, HostileMonsterMatch,
                         testing::Values("monsters", "boss-arena", "broken-station", "broken-station-hard", "shipyard",
                                         "battle-ship", "tower", "canyon-hard"));

TEST_F(MonsterMatch, TellsWhoComesLateOfEachMonsterOnceAndOfTheBoxes) {
    // Four users, so that there is a free slot for the one who comes late.
    Begin("monsters", 4);
    const auto& monsters = g_pAIServerObjectManager->m_mapAIObjects;
    const auto countLiving = [&] {
        return std::ranges::count_if(monsters, [](const auto& entry) { return entry.second->IsAlive(); });
    };
    Run(14);  // then the first boxes stand
    for (int frame = 0; frame < 1000 && countLiving() < 4; ++frame) RunFrame();
    AIServerObjectBase& corpse = *monsters.begin()->second;
    const int corpseIndex = corpse.GetAIIndex();
    // Dead, but perhaps still lying there: the latecomer must not be told of it.
    corpse.Kill(kKilledByLevel, nullptr, kDamageUnscaled, kScriptedHit);
    ASSERT_FALSE(corpse.IsAlive());
    host::RoomUser user{.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}};
    // Ordered without a made-up player, so that the test itself reads what this client hears and
    // sends his first message.
    engine.ReceiveFromServerApp(host::OrderLateUser(description.room, kLastAIModeSlot, user));
    ForgetMessages();
    const HCLIENT late = engine.AddClient("late");
    ASSERT_TRUE(engine.EnterWorld(late));
    GAMEPROTO_CS_FIRSTUPDATE hello;
    hello.m_nSequence = 1;
    Send(late, Pack(MSG_CS_FIRSTUPDATE, hello));
    std::map<int, int> heard;
    std::set<int> boxes;
    for (float time = 0; time < 3; time += kFrame) {
        // The messages are read between the engine's frame and the players' update, after which
        // they are gone.
        engine.RunFrame(kFrame);
        for (MessageReader reader : Heard(late, MSG_SC_AI_ADD))
            ++heard[host::Read<GAMEPROTO_SC_AI_ADD>(reader).m_nAIIndex];
        for (MessageReader reader : Heard(late, MSG_SC_DISTRIBUTIONBOX_RESPAWN))
            boxes.insert(host::Read<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN>(reader).m_nBoxId);
        match->Update(kFrame);
    }
    EXPECT_GE(heard.size(), 3u);
    EXPECT_EQ(boxes.size(), 2u);
    // A monster that is still pending hasn't been announced to anybody and is left out. For one
    // that was never heard of, heard[index] gives 0 and fails. The corpse is skipped, so that this
    // lookup doesn't add it to the map before the last check.
    for (const auto& [index, monster] : monsters)
        if (!g_pAIServerObjectManager->IsPendingAdd(monster) && index != corpseIndex)
            EXPECT_EQ(heard[index], 1) << index;
    EXPECT_FALSE(heard.contains(corpseIndex)) << "it would stand there for him";
}

/// The quarry again, as a map of its own: with other places and another first event.
class TwoQuarries : public MonsterMatch {
protected:
    TwoQuarries() {
        const std::string maps = ReadFile("sample/butes/bf009-maps.txt");
        // Counts the maps in the file to get the next number. That is right as long as they are
        // numbered from 0 without gaps: 40 entries would be 0 to 39, and the new map gets 40.
        const std::regex place("\\n *\\(?(Map )?\\(MapIndex");
        m_nOther = static_cast<int>(std::distance(std::sregex_iterator(maps.begin(), maps.end(), place), {}));
        WriteFile("rez/butes/bf009.ltc",
                  PackLikeSample(maps + "(Map (MapIndex " + std::to_string(m_nOther) +
                                 ") (MapName Other) (MapFileName Other.dat) (MapNaviFileName Quarry.obj.nav)"
                                 " (MapRuleType 12) (RevitalizeMap 1)"
                                 " (MaxPlayers 16) (UseWeapons 1 0 0 0 0 0) (HellPosY -500))"));
        // What lies at -1900 in the quarry lies at -1700 here, so the z of a box tells from which
        // world it comes.
        WriteFile("Other.txt", std::regex_replace(ReadFile("sample/worlds/quarry.txt"), std::regex("-1900"), "-1700"));
        // Each table with the number of columns that stand before its map column.
        for (const auto& [table, column] : std::map<std::string, int>{{"024_ai_maps", 2},
                                                                      {"025_ai_control", 1},
                                                                      {"027_ai_levels", 0},
                                                                      {"028_drop_box_groups", 0},
                                                                      {"030_ai_events", 1}})
            AddRows(table, column);
    }

    /// Those of the quarry, for the other map.
    void AddRows(const std::string& table, int mapColumn) {
        const std::string text = ReadFile("sample/tables/" + table + ".txt");
        // Takes a row whose map is 11, with the lines that continue it. Group 1 is what stands
        // before the map, group 3 what follows it.
        const std::regex ofQuarry("\n((\\d+ +){" + std::to_string(mapColumn) +
                                  "})11( [^\n]*(\n +(next|-?\\d)[^\n]*)*)");
        std::string rows;
        // Written as $01 and not $1, because the digits of the map's number follow at once: with
        // 40, "$140" could be read as group 14.
        for (std::sregex_iterator row(text.begin(), text.end(), ofQuarry), end; row != end; ++row)
            rows += row->format("$01" + std::to_string(m_nOther) + "$3\n");
        rows = std::regex_replace(rows, std::regex("10  3 1\n"), "10  3 2\n");  // the text of the first event
        // stoi stops at the underscore, so "024_ai_maps" gives table 24.
        engine.SetTable(std::stoi(table), host::ParseHostTable(text + rows, table));
    }

    int m_nOther = 0;  ///< the first number without a map
};

/// Most of them end in the middle of a fight.
TEST_F(TwoQuarries, HaveTheirOwnEventsInTenMatchesInTurn) {
    Begin("monsters");
    std::array<std::size_t, 10> memory{};
    for (int played = 0; played < 10; ++played) {
        SCOPED_TRACE(played);
        const bool isOther = played % 2 != 0;
        description.map = isOther ? m_nOther : 11;
        OrderAgain(true);
        std::vector<int> texts;
        std::multiset<float> boxes;
        std::size_t shakes = 0;
        // The first eight matches are broken off after 16 seconds; the last two may take 300 and
        // come to their end.
        for (float time = 0; time < (played < 8 ? 16 : 300) && !match->IsOver(); time += kFrame) {
            engine.RunFrame(kFrame);
            for (MessageReader reader : Heard({}, MSG_SC_AI_EVENTMESSAGE))
                texts.push_back(host::Read<GAMEPROTO_SC_AIEVENTMESSAGE>(reader).m_nParam);
            for (MessageReader reader : Heard({}, MSG_SC_DISTRIBUTIONBOX_RESPAWN))
                boxes.insert(host::Read<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN>(reader).m_vPosition.z);
            shakes += Heard({}, MSG_SC_AI_EVENT_CAM_JITTER).size();
            match->Update(kFrame);
        }
        EXPECT_LE(shakes, match->IsOver() ? 2u : 0u) << "in the second and in the third level";
        EXPECT_GE(shakes, match->IsOver() ? 1u : 0u) << "the second one can end before all its monsters have come";
        // Exactly one text, and that of the own map: 2 comes from the row changed in AddRows, 1
        // from the quarry's.
        EXPECT_EQ(texts, std::vector{isOther ? 2 : 1});
        EXPECT_GE(boxes.size(), 2u);
        // All boxes have the same z. One from the other map would make the count smaller than the
        // size.
        EXPECT_EQ(boxes.count(isOther ? -1700 : -1900), boxes.size()) << testing::PrintToString(boxes);
        log = {};
        memory[static_cast<std::size_t>(played)] = CountLiveBytes();
    }
    EXPECT_TRUE(WasTold("Team 1 has won the round")) << LastLines(story);
    // Each match is compared with the one two before, which had the same map: 4 with 2, up to 7
    // with 5. The first two still fill what stays for good, and the last two run longer.
    for (std::size_t played = 4; played < 8; ++played)
        EXPECT_EQ(memory[played], memory[played - 2]) << testing::PrintToString(memory);
}

struct MemoryOfMonsterMatch : MonsterMatch {
    /// Takes a further step of each monster, and one of ten that a player shoots at it. `ofList`: so often a step may
    /// take some, for what it has found around it.
    void Count(int frames, int ofList) {
        for (int frame = 0; frame < frames; ++frame) {
            RunFrame();
            auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(Player(0).Slot()));
            // The record of sent messages is the test's own and takes memory, so it rests while
            // allocations are counted.
            engine.sent.isOn = false;
            // Goes by index and looks each monster up anew, since a step or a shot before may have
            // removed it.
            for (const int index : g_pAIServerObjectManager->GetAIIndices()) {
                AIServerObjectBase* const monster = g_pAIServerObjectManager->GetAIObject(index);
                if (!monster || !monster->m_bAlive || !g_pServer->IsActive(monster->m_hObject)) continue;
                // A step beyond the one that RunFrame has already made. With ofList = 5, seven
                // allocations count as 2 and three as none.
                ofSteps += std::max(CountAllocations([&] { monster->Update(); }) - ofList, 0);
                ++steps;
                if (player && player->m_bAlive && player->m_pWeapon && frame % 10 == 0) MoveAndShoot(*player, *monster);
            }
            engine.sent.isOn = true;
        }
        // Enough steps and hits have to have been seen; otherwise the zeros below would say
        // nothing.
        EXPECT_GT(steps, 1000);
        EXPECT_GT(shots, 20);
        EXPECT_EQ(ofMoves, 0);
        EXPECT_EQ(ofShots, 0);
    }
    void MoveAndShoot(CPlayerObj& player, AIServerObjectBase& monster) {
        MessageWriter move, shot;
        GAMEPROTO_CS_VELANDROT{.m_bHasVelocity = true, .m_vVelocity = {300, 0, 0}, .m_vPosition = player.GetPosition()}
            .Write(move);
        // The message is written before, so only the server's handling of it is counted.
        ofMoves += CountAllocations([&] { Answer<&CPlayerObj::OnMsgVelAndRot>(player, move, 0); });
        GAMEPROTO_CS_CLIENTFIRE fire;
        fire.m_nBulletCount = 1;
        fire.m_nWeaponId = player.m_pWeapon->m_nWeaponId;
        fire.m_vDirection = {1, 0, 0};
        fire.m_vPosition = player.GetPosition();
        fire.m_Bullets[0].m_nHitCount = 1;
        fire.m_Bullets[0].m_Hits[0] = {
            .m_vPoint = monster.GetPosition(), .m_hObject = monster.m_hObject, .m_nDamage = 1, .m_nHitNode = 4};
        fire.Write(shot);
        const int health = monster.m_nHealth;
        const int ofShot = CountAllocations([&] { Answer<&CPlayerObj::OnMsgClientFire>(player, shot, 0); });
        // A shot that kills isn't counted, as the death that follows may well take memory.
        if (monster.m_bAlive) ofShots += ofShot;
        // Only shots that have taken health count, so a refused one doesn't pass for a frugal one.
        shots += monster.m_nHealth < health;
    }

    int steps = 0, shots = 0, ofSteps = 0, ofMoves = 0, ofShots = 0;
};

struct FrugalMatch {
    const char* name;
    float start;       ///< seconds until the first monsters come
    int stepsForEach;  ///< time that it takes memory
};
struct FrugalMatches : MemoryOfMonsterMatch, testing::WithParamInterface<FrugalMatch> {};

/// Those of tower and canyon take some with their first way, and for their scripts with each blow.
TEST_P(FrugalMatches, TakeNoMemoryForMovesStepsAndShots) {
    Begin(GetParam().name);
    Run(GetParam().start);
    // 2400 frames are 40 seconds of fighting; no step has any allowance.
    Count(2400, 0);
    // For "monsters" one allocation in 400 steps is allowed: 6000 steps may take 15.
    EXPECT_LE(ofSteps, steps / GetParam().stepsForEach) << "also the long name of an attack may take some";
}
INSTANTIATE_TEST_SUITE_P(Sample, FrugalMatches,
                         testing::Values(FrugalMatch{"monsters", 9, 400}, FrugalMatch{"tower", 12, 50},
                                         FrugalMatch{"canyon", 12, 30}));

struct MemoryOfDefence : MemoryOfMonsterMatch, testing::WithParamInterface<const char*> {};

TEST_P(MemoryOfDefence, IsTakenForListsOnly) {
    constexpr int kListOfSixteen = 5;
    Begin(GetParam());
    // Five minutes. Up to five allocations of a single step are put down to a growing list and not
    // counted.
    Count(60 * 300, kListOfSixteen);
    EXPECT_LE(ofSteps, steps / 50) << "and for what a monster throws or calls";
}
INSTANTIATE_TEST_SUITE_P(Maps, MemoryOfDefence, testing::Values("shipyard", "battle-ship"));

/// Each level wants as many deaths as there are monsters, so that none may be missing. The last one, the only one where
/// a boss has patterns behind it, ends with the boss.
class CalledMonsters : public MonsterMatch {
protected:
    CalledMonsters() {
        SetTable(kAIObjectTypeTable,
                 "id:i ai_kind:i health:i speed:f corpse_time:f kill_all:i damage_class_0..5:f\n"
                 "1 1 150 450 2 0 1 1 1 1 1 1\n2 2 100 300 2 0 1 1 1 1 1 1\n3 3 2500 350 4 1 1 1 1 1 1 1\n");
        SetTable(kAIControlTable,
                 GetHeader() +
                     // At once, by time, after deaths; by event, the second with those that a trigger calls; by burrow.
                     Row("101 1 0 1 2 2 0 1 -1 -1 2 -1 0") + Row("102 1 0 1 1 0 4 2 -1 -1 2 -1 0") +
                     Row("103 1 0 1 1 1 2 3 -1 -1 2 -1 0") + Row("104 1 2 1 1 2 0 4 -1 -1 2 -1 0") +
                     Row("105 1 2 1 1 2 0 5 -1 -1 2 -1 0") + Row("106 1 6 1 1 2 9 6 -1 -1 2 -1 0") +
                     Row("107 1 3 1 1 2 0 7 3 -1 2 -1 0") +
                     // A chain, and who comes after it.
                     Row("201 2 0 2 1 2 0 2 -1 -1 5 1 0") + Row("202 2 0 2 1 2 0 2 -1 -1 5 1 0") +
                     Row("203 2 0 2 1 2 0 2 -1 -1 5 1 0") + Row("204 2 0 1 1 4 0 3 -1 2 2 -1 0") +
                     // A boss with its pattern.
                     Row("301 31 0 3 1 2 0 1 -1 -1 24 1 0") + Row("302 31 7 2 1 2 0 1 -1 -1 24 1 1") +
                     Row("303 31 7 2 1 2 0 1 -1 -1 24 1 1"));
        std::string levels =
            "map:i stage:i level:i kill_quota:i base_life:i time_limit:i revive_wait:i start_point_0..4:i "
            "burrow_chance:i ammo_rate:f\n";
        for (int level = 1; level <= kBossLevel; ++level) {
            // The quotas are the sums of the rows above: 101 brings two monsters and 102 to 107
            // one each, which makes 8; 201 to 204 make 4. At the boss level 99 is out of reach, so
            // only the boss's death, with kill_all, can end it.
            const int quota = level == 1 ? 8 : level == 2 ? 4 : level == kBossLevel ? 99 : 0;
            levels += "11 0 " + std::to_string(level) + " " + std::to_string(quota) + " 9 180 1 0 1 2 3 4 101 1\n";
        }
        SetTable(kAILevelTable, levels);
        SetTable(kAIEventTable,
                 "event:i map:i stage:i round:i trigger:i condition:i action:i param:i text_1..5:t delay:f "
                 "level_value_0..2:i next_1..10:i linked_1..10:i\n"
                 "1 11 100 1 1 2  2 2100 \"\" \"\" \"\" \"\" \"\" 0 104 104 104\n"
                 "2 11 100 1 1 3  2 2120 \"\" \"\" \"\" \"\" \"\" 0 105 105 105\n"
                 "3 11 100 1 1 6 27    0 9  \"\" \"\" \"\" \"\" 0 105 105 105\n"
                 "4 11 100 1 1 8  2 2121 \"\" \"\" \"\" \"\" \"\" 0 105 105 105\n");
        // Three bands lead to the phases: 60 to 80 to phase 1, 20 to 60 to phase 2 and 0 to 20 to
        // phase 3. The fourth place, with -1, isn't used.
        SetTable(kBossPhaseTable,
                 "id:i condition_0..3:i bound_a_0..3:f bound_b_0..3:f action_0..3:i action_value_0..3:i phase_0..3:i\n"
                 "1  0 0 0 -1  60 20 0 0  80 60 20 0  0 0 1 0  0 0 0 0  1 2 3 0\n");
        SetTable(kChainTable,
                 "id:i link_spacing:f entry_speed:f base_speed:f entry_boost_time:i min_run_length:i magnet_range:f "
                 "pull_rate:f end_damage:f return_point:i\n0 0 0 0 0 0 0 0 0 2\n1 200 300 100 2 3 9000 3 30 2\n");
        WriteFile("quarry.txt", ReadFile("sample/worlds/quarry.txt") +
                                    "AIMapPoint\n Name AIMapPoint1\n Pos 0 90 -1000\n"
                                    "AIBurrowSite\n Name Burrow\n Pos 0 0 0\n Dims 3000 500 3000\n ID_Index 3\n");
    }
    void SetTable(int id, const std::string& text) {
        engine.SetTable(id, host::ParseHostTable(text, std::to_string(id)));
    }
    static std::string GetHeader() {
        return "control_key:i round:i control_type:i object_type_id:i count:i time_mode:i time_value:i spawn_param:i "
               "burrow_key:i wait_group_key:i start_state:i destination_key:i barrier_stage:i\n"
               "    map:i stat_id:i ai_table_index:i weapon_id:i linked_ai_index:i respawn_interval:f "
               "chain_tuning_id_0..2:i\n";
    }
    /// The other numbers are the map and rows of the host tables 23, 29 and 26.
    static std::string Row(const std::string& values, const std::string& rows = "11 1 2 1") {
        // `values` fills the 13 columns of the header's first part and `rows` the next four. The
        // last five are the linked index, the respawn interval and three chain ids. A row with
        // another number of values would shift all that follows.
        return values + " " + rows + " -1 1 1 1 1\n";
    }
};

TEST_F(CalledMonsters, ComeInEveryWayInEachMatchOfAWorld) {
    Begin("monsters");
    RunScriptString("JumaRulePatternNum <- 1; JumaRuleNumPerPattern <- 2; JumaRuleRefreshAI <- 1;");
    // The second match is ordered in the world of the first, and everything has to come again
    // there. The third order, after the loop's last turn, isn't played.
    for (const int played : {1, 2}) {
        SCOPED_TRACE(played);
        std::set<int> came, phases;
        for (float time = 0; time < 300 && !match->IsOver(); time += kFrame) {
            RunFrame();
            for (const auto& [index, monster] : g_pAIServerObjectManager->m_mapAIObjects) {
                // Holds the key of the control row that has brought the monster, so the set shows
                // which rows have worked.
                came.insert(monster->m_nOwnerIndex);
                if (monster->m_nOwnerIndex == 301) phases.insert(dynamic_cast<AIServerObject&>(*monster).m_nPhaseValue);
            }
            // Burrow 3 is the ID_Index of the site in the world and the burrow key of row 107,
            // which waits for this request. It is sent in each frame in which the player lives.
            MessageWriter atBurrow = Pack(MSG_SC_AIBURROWSITE_REQ);
            atBurrow.WriteBits(3, 32);
            if (Player(0).IsAlive()) engine.ReceiveFromClient(Player(0).Client(), atBurrow);
        }
        EXPECT_EQ(came, (std::set{101, 102, 103, 104, 105, 106, 107, 201, 202, 203, 204, 301, 302, 303}));
        EXPECT_EQ(phases, (std::set{0, 1, 2, 3}));
        EXPECT_TRUE(WasTold("Team 1 has won the round")) << LastLines(story);
        OrderAgain(false);
    }
}

TEST_F(CalledMonsters, AreMissingAloneWhereTheirRowIsWrong) {
    // Type 1 is sound. Type 4 has an unknown kind, type 5 a negative health and type 6 extreme
    // numbers; a type 77 isn't there at all.
    SetTable(kAIObjectTypeTable,
             "id:i ai_kind:i health:i speed:f corpse_time:f damage_class_0..5:f\n"
             "1 1 150 450 2 1 1 1 1 1 1\n4 300 150 450 2\n5 1 -3 450 2\n6 1 2147483647 1e38 1e38\n");
    // Row 1 is sound. Rows 2 to 8 each refer to something that doesn't exist or can't be made, and
    // each has its line in the log. The others have odd keys, states, rounds or counts, and the
    // match only has to get over them.
    SetTable(kAIControlTable,
             GetHeader() + Row("1 1 0 1 2 2 0 1 -1 -1 2 -1 0") + Row("2 1 0 77 1 2 0 1 -1 -1 2 -1 0") +
                 Row("3 1 0 1 1 2 0 99 -1 -1 2 -1 0") + Row("4 1 0 4 1 2 0 1 -1 -1 2 -1 0") +
                 Row("5 1 0 5 1 2 0 1 -1 -1 2 -1 0") + Row("6 1 0 1 1 2 0 1 -1 -1 2 -1 0", "11 88 2 1") +
                 Row("7 1 0 1 1 2 0 1 -1 -1 2 -1 0", "11 1 88 1") + Row("8 1 0 1 1 2 0 1 -1 -1 2 -1 0", "11 1 2 88") +
                 Row("9 1 0 1 1 2 0 2 -1 -1 4711 -1 0") + Row("10 1 0 1 1 4711 -5 3 -1 -1 -7 4711 200") +
                 Row("11 -8 0 1 1 2 0 1 -1 -1 2 -1 0") + Row("12 1 4711 1 -1 2 0 1 -1 -1 2 -1 0") +
                 Row("13 1 0 6 1 2 0 4 -1 -1 2 -1 0") + Row("14 1 0 1 1 2 0 5 -1 -1 5 4711 0"));
    SetTable(kAILevelTable,
             "map:i stage:i level:i kill_quota:i time_limit:i start_point_0..4:i ammo_rate:f\n"
             "11 0 1 4 60 0 1 2 3 4 1\n");
    Begin("monsters");
    // Numbers out of all proportion and a text in place of a number, which the match has to
    // survive, too.
    RunScriptString("JumaRulePatternNum <- -5; JumaRuleNumPerPattern <- 2000000000; JumaRuleDamageRate <- \"much\";");
    EXPECT_TRUE(RunToEnd(200)) << LastLines(story);
    EXPECT_TRUE(WasTold("Team 1 has won the round")) << LastLines(story);
    // Each fault is logged exactly once, however often the row is looked at during the match.
    for (const char* const fault :
         {"control row 2: host table 22 has no row 77", "control row 3: the level has no respawn point 99",
          "Host table 22, row 4: no monster of AI kind 300 can be made",
          "control row 5: host table 22 gives no health in row 5", "control row 6: host table 23 has no row 88",
          "control row 7: host table 29 has no row 88", "control row 8: host table 26 has no row 88"})
        EXPECT_EQ(std::ranges::count_if(log, [=](const std::string& line) { return line.find(fault) != line.npos; }), 1)
            << fault;
}

}  // namespace
