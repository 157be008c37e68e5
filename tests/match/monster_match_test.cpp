// The sample's matches against monsters.
#include "ai/level/sl_node.h"
#include "ai/object_manager.h"
#include "ai/server_object_ex.h"
#include "ai/skills/phoenix_tornado.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/skill_routines.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "protocol/ai.h"
#include "protocol/level_events.h"
#include "protocol/pickups.h"
#include "protocol/presence.h"
#include "rules/ai_levels.h"
#include "rules/round_end_ai.h"
#include "tests/match/match_player.h"
#include "tests/support/allocations.h"
#include "tests/support/hostile_messages.h"

#include <fstream>
#include <regex>
#include <set>

namespace {

class MonsterMatch : public MatchPlayer {
protected:
    void Begin(const std::string& name, std::size_t players = 5) {
        const std::string file = "sample/matches/" + name + ".txt";
        std::ifstream stream(file);
        const std::string text(std::istreambuf_iterator<char>(stream), {});
        description = host::ParseMatch(text, file);
        auto& users = description.room.users;
        while (users.size() > players) users.erase(std::prev(users.end()));
        StartServer(description.room.gameType);
        OrderDescribed();
    }
    void BeginAgain() {
        match->End();
        ForgetMessages();
        story.clear();
        engine.clock = {};
        SRand(1);
        SeedRandom(1);
        OrderDescribed();
    }
    /// What is told of the same match, whatever was before.
    std::vector<std::string> PlayAgain() {
        BeginAgain();
        EXPECT_TRUE(RunToEnd(900)) << testing::PrintToString(story);
        return story;
    }
};

TEST_F(MonsterMatch, IsWonWithItsLastLevel) {
    Begin("monsters");
    ASSERT_TRUE(RunToEnd(300)) << testing::PrintToString(story);
    EXPECT_TRUE(match->WentWell());
    for (const char* const part : {"Level 2", "Level 3", " kills a monster", " dies.", "Team 1 has won the round"})
        EXPECT_TRUE(WasTold(part)) << part << " is missing in " << testing::PrintToString(story);
}

TEST_F(MonsterMatch, IsLostWhenTheTimeIsOver) {
    Begin("monsters-hard");
    ASSERT_TRUE(RunToEnd(300)) << testing::PrintToString(story);
    EXPECT_TRUE(WasTold(" dies.") && WasTold("Team 0 has won the round")) << testing::PrintToString(story);
}

TEST_F(MonsterMatch, LeadsFromBossToBoss) {
    Begin("boss-arena");
    std::map<std::string, std::set<int>> phases;  // of each boss
    for (float time = 0; time < 900 && !match->IsOver(); time += kFrame) {
        RunFrame();
        bool isBearDead = false, livesAPart = false;
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects) {
            const auto* const boss = dynamic_cast<const AIServerObjectEx*>(object);
            ASSERT_NE(boss, nullptr);
            if (boss->m_bBossHP) phases[boss->m_strTypeName].insert(boss->m_nPhase);
            isBearDead |= boss->HasTypeName("BigBear") && !boss->m_bAlive;
            livesAPart |= !boss->m_bBossHP && boss->m_bAlive;
        }
        ASSERT_FALSE(isBearDead && livesAPart);
    }
    EXPECT_TRUE(match->IsOver() && match->WentWell() && WasTold(" dies.") && WasTold("Team 1 has won the round"))
        << testing::PrintToString(story);
    for (const char* const boss :
         {"MechanicalDevice", "PoisonScorpion", "ArmoredEngineer", "Assassin", "BigBear", "Phoenix"})
        EXPECT_TRUE(phases[boss].contains(1) && phases[boss].contains(3)) << boss;
}

class BossFight : public MonsterMatch {
protected:
    /// The boss of that level uses the skill; a player stands beside him.
    void Fight(int level, std::string_view name, int skill) {
        Begin("boss-arena");
        Run(10);
        ASSERT_FALSE(RoundEndEventAI::GetInstance().AdvanceLevel(level));
        Run(6);
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
            if (auto* const one = dynamic_cast<AIServerObjectEx*>(object); one && one->HasTypeName(name)) boss = one;
        ASSERT_NE(boss, nullptr);
        player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(kFirstAIModeSlot));
        ASSERT_NE(player, nullptr);
        boss->m_pSkillList->EndActiveSkills();
        Skill* const used = boss->m_pSkillList->GetSkill(static_cast<std::uint32_t>(skill));
        ASSERT_TRUE(used && boss->UseSkill(used));
    }

    AIServerObjectEx* boss = nullptr;
    CPlayerObj* player = nullptr;
};

TEST_F(BossFight, AssassinHurtsWhoIsInReachOfHisBladeNowAndThen) {
    Fight(4, "Assassin", kSkillAssassinSpinAttack);
    player->m_nMaxHealth = player->m_nHealth = 1000;
    boss->m_AIData.nAttackDamage = 0;  // what he does beside it
    for (int frame = 0; frame < 150; ++frame) {
        g_pServer->SetPosition(player->m_hObject, boss->GetPosition() + LTVector{150, 0, 0});
        engine.RunFrame(kFrame);
    }
    EXPECT_LT(player->m_nHealth, 1000);
    EXPECT_GE(player->m_nHealth, 1000 - 6 * 10);
}

TEST_F(BossFight, PhoenixLetsGoOfWhoDies) {
    Fight(6, "Phoenix", kSkillBossPhoenixTornado);
    const auto* const phoenix = dynamic_cast<const ArenaPhoenix*>(boss);
    ASSERT_NE(phoenix, nullptr);
    int node = -1;
    for (int frame = 0; frame < 1200 && !player->m_bHeldByTornado; ++frame) {
        for (int i = 0; i < kPhoenixNodes; ++i)
            if (phoenix->HasTornadoOnNode(i)) node = i;
        if (node != -1) g_pServer->SetPosition(player->m_hObject, GetSLNodeObject(node)->GetPosition());
        engine.RunFrame(kFrame);
    }
    ASSERT_TRUE(player->m_bHeldByTornado && phoenix->HasTornadoOnNode(node));
    ApplyArenaHit(boss->m_hObject, player->m_hObject, 5000);
    ASSERT_FALSE(player->m_bAlive);
    EXPECT_FALSE(player->m_bHeldByTornado || phoenix->HasTornadoOnNode(node));
}

TEST_F(MonsterMatch, IsLostToABossWhenTheTimeIsOver) {
    Begin("boss-arena-hard");
    ASSERT_TRUE(RunToEnd(600)) << testing::PrintToString(story);
    EXPECT_TRUE(WasTold(" dies.") && WasTold("Team 0 has won the round")) << testing::PrintToString(story);
}

TEST_F(MonsterMatch, HasItsBossesAlsoAfterAnotherMapOnThisLevel) {
    Begin("monsters");
    Run(12);
    description.map = 39;
    BeginAgain();
    Run(12);
    const auto& monsters = g_pAIServerObjectManager->m_mapAIObjects;
    ASSERT_EQ(monsters.size(), 1u);
    const auto* const boss = dynamic_cast<const AIServerObjectEx*>(monsters.begin()->second);
    EXPECT_TRUE(boss && boss->HasTypeName("MechanicalDevice"));
}

/// Also after one on another map.
TEST_F(MonsterMatch, GoesLikeTheOneBeforeInTheBossArena) {
    Begin("boss-arena");
    const std::vector<std::string> first = PlayAgain();
    const std::int16_t arena = std::exchange(description.map, 11);
    BeginAgain();
    Run(20);
    description.map = arena;
    EXPECT_EQ(PlayAgain(), first);
}

TEST_F(MonsterMatch, GoesLikeTheOneBefore) {
    Begin("monsters");
    Run(20);  // it ends in the middle of a fight
    const std::vector<std::string> second = PlayAgain();
    EXPECT_TRUE(WasTold(" kills a monster"));
    EXPECT_EQ(PlayAgain(), second);
}

/// The sets of the sample that hold one of each kind.
TEST_F(MonsterMatch, EndsAlsoWhenTheyUseAllSkills) {
    constexpr int kFirstSet = 101;
    Begin("monsters-hard");
    Run(10);
    const auto findMonster = [] {
        AIServerObject* found = nullptr;
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
            if (object->m_bAlive && object->m_bSpawned) found = dynamic_cast<AIServerObject*>(object);
        return found;
    };
    std::set<std::uint32_t> used;
    const HostTable& sets = *g_pServer->GetHostTable(kSkillSetTable);
    for (int set = kFirstSet; sets.FindRowById(set); ++set) {
        for (int place = 0; place < 4; ++place) {
            const int skillId = sets.FindRowById(set).Int(5 + place);
            if (skillId == 0) continue;
            SCOPED_TRACE(skillId);
            for (int frame = 0; frame < 1800 && !findMonster(); ++frame) RunFrame();
            AIServerObject* const monster = findMonster();
            ASSERT_NE(monster, nullptr);
            monster->SetSkillSet(set);
            Skill* const skill = monster->m_pSkillList->GetSkill(static_cast<std::uint32_t>(skillId - 100));
            ASSERT_NE(skill, nullptr);
            if (monster->UseSkill(skill)) used.insert(skill->m_nType);
            Run(1.5f);
        }
    }
    EXPECT_GE(used.size(), 20u);
    ASSERT_TRUE(RunToEnd(300)) << testing::PrintToString(story);
    EXPECT_TRUE(match->WentWell());
    EXPECT_TRUE(std::ranges::none_of(log, [](const std::string& line) { return line.starts_with("Host table 3"); }))
        << testing::PrintToString(log);
}

class HostileMonsterMatch : public MonsterMatch, public testing::WithParamInterface<const char*> {};

TEST_P(HostileMonsterMatch, ComesToItsEndWhateverAClientSends) {
    constexpr std::size_t kAttacker = 4;
    Begin(GetParam());
    HostileMessages messages(Seed());
    const host::MadeUpPlayer& attacker = Player(kAttacker);
    for (float time = 0; time < 400 && !match->IsOver(); time += kFrame) {
        RunFrame();
        for (int i = 0; i < 3 && attacker.IsInside() && !attacker.WasThrownOut(); ++i)
            engine.ReceiveFromClient(attacker.Client(), messages.Next(GetKnowledge(attacker.Who().slot)));
        if (!attacker.IsInside() && !match->IsOver()) Player(kAttacker).Enter();
    }
    EXPECT_TRUE(match->IsOver()) << testing::PrintToString(story);
    for (std::size_t player = 0; player < kAttacker; ++player)
        EXPECT_FALSE(WasTold(Player(player).Who().name + " was thrown out"));
}

INSTANTIATE_TEST_SUITE_P(Sample, HostileMonsterMatch, testing::Values("monsters", "boss-arena"));

TEST_F(MonsterMatch, TellsWhoComesLateOfEachMonsterOnceAndOfTheBoxes) {
    Begin("monsters", 4);
    const auto& monsters = g_pAIServerObjectManager->m_mapAIObjects;
    const auto countLiving = [&] {
        return std::ranges::count_if(monsters, [](const auto& entry) { return entry.second->IsAlive(); });
    };
    Run(14);  // then the first boxes stand
    for (int frame = 0; frame < 1000 && countLiving() < 3; ++frame) RunFrame();
    host::RoomUser user{.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}};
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
        engine.RunFrame(kFrame);
        for (MessageReader reader : Heard(late, MSG_SC_AI_ADD))
            ++heard[host::Read<GAMEPROTO_SC_AI_ADD>(reader).m_nAIIndex];
        for (MessageReader reader : Heard(late, MSG_SC_DISTRIBUTIONBOX_RESPAWN))
            boxes.insert(host::Read<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN>(reader).m_nBoxId);
        match->Update(kFrame);
    }
    EXPECT_GE(heard.size(), 3u);
    EXPECT_EQ(boxes.size(), 2u);
    for (const auto& [index, monster] : monsters)
        if (!g_pAIServerObjectManager->IsPendingAdd(monster)) EXPECT_EQ(heard[index], 1) << index;
}

/// The quarry again, as a map of its own: with other places and another first event.
class TwoQuarries : public MonsterMatch {
protected:
    static constexpr int kOther = 47;

    TwoQuarries() {
        const std::string map = Read("butes/bf009-maps.txt");
        WriteFile("rez/butes/bf009.ltc",
                  PackLikeSample(map + "(Map (MapIndex 47) (MapName Other) (MapFileName Other.dat) (MapRuleType 12)"
                                       " (RevitalizeMap 1) (MaxPlayers 16) (UseWeapons 1 0 0 0 0 0) (HellPosY -500))"));
        WriteFile("Other.txt", std::regex_replace(Read("worlds/quarry.txt"), std::regex("-1900"), "-1700"));
        for (const auto& [table, column] : std::map<std::string, int>{{"024_ai_maps", 2},
                                                                      {"025_ai_control", 1},
                                                                      {"027_ai_levels", 0},
                                                                      {"028_drop_box_groups", 0},
                                                                      {"030_ai_events", 1}})
            AddRows(table, column);
    }

    /// Those of the quarry, for the other map.
    void AddRows(const std::string& table, int mapColumn) {
        const std::string text = Read("tables/" + table + ".txt");
        const std::regex ofQuarry("\n((\\d+ +){" + std::to_string(mapColumn) + "})11( [^\n]*(\n +next[^\n]*)?)");
        std::string rows;
        for (std::sregex_iterator row(text.begin(), text.end(), ofQuarry), end; row != end; ++row)
            rows += row->format("$01" + std::to_string(kOther) + "$3\n");
        rows = std::regex_replace(rows, std::regex("10  3 1\n"), "10  3 2\n");  // the text of the first event
        engine.SetTable(std::stoi(table), host::ParseHostTable(text + rows, table));
    }
    static std::string Read(const std::string& file) {
        std::ifstream stream("sample/" + file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
};

/// Most of them end in the middle of a fight.
TEST_F(TwoQuarries, HaveTheirOwnEventsInTenMatchesInTurn) {
    Begin("monsters");
    std::vector<std::size_t> memory;
    for (int played = 0; played < 10; ++played) {
        SCOPED_TRACE(played);
        const bool isOther = played % 2 != 0;
        description.map = isOther ? kOther : 11;
        BeginAgain();
        std::vector<int> texts;
        std::multiset<float> boxes;
        std::size_t shakes = 0;
        for (float time = 0; time < (played < 8 ? 16 : 300) && !match->IsOver(); time += kFrame) {
            engine.RunFrame(kFrame);
            for (MessageReader reader : Heard({}, MSG_SC_AI_EVENTMESSAGE))
                texts.push_back(host::Read<GAMEPROTO_SC_AIEVENTMESSAGE>(reader).m_nParam);
            for (MessageReader reader : Heard({}, MSG_SC_DISTRIBUTIONBOX_RESPAWN))
                boxes.insert(host::Read<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN>(reader).m_vPosition.z);
            shakes += Heard({}, MSG_SC_AI_EVENT_CAM_JITTER).size();
            match->Update(kFrame);
        }
        EXPECT_EQ(shakes, match->IsOver() ? 2u : 0u) << "in the second and in the third level";
        EXPECT_EQ(texts, std::vector{isOther ? 2 : 1});
        EXPECT_GE(boxes.size(), 2u);
        EXPECT_EQ(boxes.count(isOther ? -1700 : -1900), boxes.size()) << testing::PrintToString(boxes);
        log = {};
        memory.push_back(CountBytesInUse());
    }
    EXPECT_TRUE(WasTold("Team 1 has won the round")) << testing::PrintToString(story);
    constexpr std::size_t kHandles = 16384;  // the engine gives none twice, and its list of them grows
    for (const std::size_t first : {0, 1})
        EXPECT_LE(memory[first + 6], memory[first] + kHandles) << testing::PrintToString(memory);
}

}  // namespace
