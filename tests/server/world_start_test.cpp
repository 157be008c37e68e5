/*
 * Loads worlds under different game types and checks what the server builds for each and drops
 * from the one before. The game type has to be set before the world is loaded, which StartWorldOf
 * takes care of. Two further tests cover an order to start on an unknown map and the lookup of
 * choices by name.
 */
#include "ai/manager/object_manager.h"
#include "rules/round_mgr.h"
#include "server/server_shell.h"
#include "shell/choices.h"
#include "shell/globals.h"
#include "tests/server/server_fixture.h"

namespace {

class WorldStart : public ServerFixture {
protected:
    void StartWorldOf(int gameType) {
        GetServerShell().m_nManagerGameType = gameType;
        ASSERT_TRUE(engine.LoadWorld("test") && engine.StartWorld());
    }
    // The flags follow a fixed order, which the lists in the test repeat: skills, map nodes, map
    // points, server objects, kings registry.
    static std::vector<bool> Managers() {
        return {g_pSkillManager != nullptr, g_pAIMapNodeManager != nullptr, g_pAIMapPointManager != nullptr,
                g_pAIServerObjectManager != nullptr, g_pKingsMapPointRegistry != nullptr};
    }
};

TEST_F(WorldStart, EachGameTypeHasItsManagersAndNoOthers) {
    using List = std::vector<bool>;
    StartMatch();
    EXPECT_EQ(Managers(), List({false, false, false, false, false}));
    // The worlds follow one another without a fresh fixture, so each list also proves that the
    // previous world's managers are gone: the kings registry must vanish when the AI2 world
    // starts.
    StartWorldOf(kGameTypeKings);
    EXPECT_EQ(Managers(), List({false, false, false, false, true}));
    StartWorldOf(kGameTypeAI2);
    EXPECT_EQ(Managers(), List({true, true, true, true, false}));
    StartWorldOf(kGameTypeEscapeTeamMatch);
    EXPECT_EQ(Managers(), List({false, false, true, true, false}));
    StartWorldOf(kGameTypeTeamMatch);
    EXPECT_EQ(Managers(), List({false, false, false, false, false}));
}

TEST_F(WorldStart, EachWorldHasARoundManagerOfItsOwn) {
    StartMatch();
    // The handle is copied, because the global points to another manager after the next world
    // starts.
    const HOBJECT first = g_pRoundMgr->m_hObject;
    StartWorldOf(kGameTypeWave);
    ASSERT_TRUE(g_pRoundMgr);
    EXPECT_NE(g_pRoundMgr->m_hObject, first);
    EXPECT_EQ(g_pRoundMgr->m_nGameType, kGameTypeWave);
}

TEST_F(WorldStart, AMapThatIsntInTheTableIsRefused) {
    StartMatch();
    for (const int index : {-1, 512, 32767}) {
        // Earlier messages would spoil the check for exactly one answer.
        ForgetMessages();
        MessageWriter order;
        order.WriteBits(static_cast<std::uint16_t>(index), 16);
        order.WriteBits(kGameTypeTeamMatch, 8);
        order.WriteBits(1, 1);
        order.WriteBits(3, 8);
        order.WriteBits(0, 8);
        EXPECT_FALSE(GetServerShell().OnMsg_ServerApp_Init(order));
        EXPECT_EQ(g_pSShell->m_nMapIndex, -1);
        ASSERT_EQ(engine.sent.messages.size(), 1u);
        MessageReader answer = engine.sent.messages[0].Reader();
        EXPECT_EQ(answer.ReadBits(8), 13u);
        // The index travels as 16 bits, so -1 goes out as 0xFFFF and is equal again only after the
        // cast back to a signed number.
        EXPECT_EQ(static_cast<std::int16_t>(answer.ReadBits(16)), index);
        EXPECT_EQ(answer.ReadBits(8), 2u);
    }
}

TEST(Choices, AreFoundWhateverTheirLetterCase) {
    EXPECT_EQ(FindChoice(kCreepWeapons, "armor"), 2);
    // A beginning isn't enough: "arm" doesn't find "armor", and -1 stands for no match.
    EXPECT_EQ(FindChoice(kCreepWeapons, "arm"), -1);
    EXPECT_EQ(FindChoice(kRealityOptions, "E"), 5);
}

}  // namespace
