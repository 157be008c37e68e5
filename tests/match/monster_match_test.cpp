// The sample's matches against monsters.
#include "ai/object_manager.h"
#include "ai/server_object_base.h"
#include "host/data_files.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/ai.h"
#include "protocol/object_messages.h"
#include "protocol/presence.h"
#include "rules/ai_levels.h"
#include "tests/match/match_player.h"
#include "tests/support/ground.h"
#include "tests/support/hostile_messages.h"
#include "world/door.h"

#include <fstream>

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
    /// What is told of the same match, whatever was before.
    std::vector<std::string> PlayAgain() {
        match->End();
        ForgetMessages();
        story.clear();
        engine.clock = {};
        SRand(1);
        SeedRandom(1);
        OrderDescribed();
        EXPECT_TRUE(RunToEnd(300)) << testing::PrintToString(story);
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

TEST_F(MonsterMatch, GoesOnWithoutItsMeshes) {
    for (const char* const file : {"quarry.obj.nav", "quarry.obj.nav5"}) WriteFile(file, "no ground");
    Begin("monsters");
    EXPECT_EQ(CountLogged("Navigation: Quarry.obj.nav is cut"), 1);
    Run(30);
    EXPECT_TRUE(WasTold(" kills a monster")) << testing::PrintToString(story);
}

TEST_F(MonsterMatch, HasMonstersThatWaitBeforeAGateUntilItOpens) {
    const std::string level = host::DataFiles({"sample"}).ReadText("worlds/quarry.txt").value() + R"(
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
    EXPECT_GT(countBefore(500), 0) << "they came as far as they could";

    MessageWriter open = Pack(kObjectMessageUse);
    open.WriteBits(Door::kOpening, 8);
    g_pServer->SendToObject(open, {}, g_pServer->FindObjects("Gate").at(0));
    for (int second = 0; second < 60 && countBefore(0) == 0; ++second) Run(1);
    EXPECT_GT(countBefore(0), 0);
}

TEST_F(MonsterMatch, GoesLikeTheOneBefore) {
    Begin("monsters");
    Run(20);  // it ends in the middle of a fight
    const std::vector<std::string> second = PlayAgain();
    EXPECT_TRUE(WasTold(" kills a monster"));
    EXPECT_EQ(PlayAgain(), second);
}

TEST_F(MonsterMatch, ComesToItsEndWhateverAClientSends) {
    constexpr std::size_t kAttacker = 4;
    Begin("monsters");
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

TEST_F(MonsterMatch, TellsWhoComesLateOfEachMonsterOnce) {
    Begin("monsters", 4);
    const auto& monsters = g_pAIServerObjectManager->m_mapAIObjects;
    const auto countLiving = [&] {
        return std::ranges::count_if(monsters, [](const auto& entry) { return entry.second->IsAlive(); });
    };
    Run(10);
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
    for (float time = 0; time < 3; time += kFrame) {
        engine.RunFrame(kFrame);
        for (MessageReader reader : Heard(late, MSG_SC_AI_ADD))
            ++heard[host::Read<GAMEPROTO_SC_AI_ADD>(reader).m_nAIIndex];
        match->Update(kFrame);
    }
    EXPECT_GE(heard.size(), 3u);
    for (const auto& [index, monster] : monsters)
        if (!g_pAIServerObjectManager->IsPendingAdd(monster)) EXPECT_EQ(heard[index], 1) << index;
}

}  // namespace
