// Two matches in one world, with and without a reload: what the level has brought stays, and the match begins as new.
#include "host/server_app.h"
#include "modes/aimode/ai_mode_rule.h"
#include "modes/arcade/tagging/rule.h"
#include "rules/rule_object.h"
#include "rules/rule_selector.h"
#include "tests/support/fighters.h"
#include "tests/support/packed_tables.h"

namespace {

// Counts how often the rule passes the start of a match on to its subsystems.
struct SubSystem : CGameRuleSubSystem {
    void BeginMatch() override { ++m_nMatches; }
    int m_nMatches = 0;
};

struct RuleMatch : FightFixture {
    void SetUp() override {
        engine.SetDataFolders({PackedTables(), "sample/worlds", "sample"});
        StartMatch();
    }
    void LoadMap(std::uint8_t gameType) { ASSERT_EQ(engine.ReceiveFromServerApp(host::OrderMap(1, gameType)), 0u); }
    // One match from the room order to the player's leaving. The name in Join is the one that the
    // order lists. No map is ordered, so the world and its objects are still there afterwards.
    void PlayAndLeave(int gameType) {
        engine.ReceiveFromServerApp(
            host::OrderRoom({.gameType = gameType, .users = {{8, {.id = "anna", .number = 11}}}}));
        const HCLIENT client = Join("anna");
        RunFrames(2);
        engine.RemoveClient(client);
    }
};

TEST_F(RuleMatch, TheLevelsObjectsStayUntilTheNextWorld) {
    // The same rule object serves all the worlds below, so what it holds goes away only if it is
    // cleared.
    auto& rule = dynamic_cast<CGameRule_AIMode&>(RuleObject<CGameRule_AIMode>());
    std::vector<HOBJECT> stands;
    SubSystem* subSystem = nullptr;
    // A first world, a second match in it, then a new world.
    for (const bool isReloaded : {true, false, true}) {
        SCOPED_TRACE(isReloaded);
        if (isReloaded) LoadMap(kGameTypeAI);
        ASSERT_EQ(GetGameRule(), &rule);
        EXPECT_EQ(rule.m_JumpStands.size(), 1u);
        // Handles are compared with those of the pass before: a reload brings another stand, a
        // mere new match keeps the old one.
        EXPECT_EQ(rule.m_JumpStands != stands, isReloaded);
        stands = rule.m_JumpStands;
        if (isReloaded) {
            EXPECT_TRUE(rule.m_SubSystems.empty());
            // Made anew after each load, as the list was emptied with the old world. Its count is
            // thus 1 after a reload and 2 after the second match.
            subSystem = &Create<SubSystem>("BaseClass");
            rule.m_SubSystems = {subSystem->m_hObject};
        }

        PlayAndLeave(kGameTypeAI);
        EXPECT_EQ(subSystem->m_nMatches, isReloaded ? 1 : 2);
        EXPECT_TRUE(rule.m_PartsRequests.empty());
        // Left behind on purpose: the next match must begin without it, and the last one must go
        // when the tagging map loads.
        rule.m_PartsRequests.push_back({});
    }
    // The next world has another rule, and this one forgets as well.
    LoadMap(kGameTypeTagging);
    EXPECT_TRUE(rule.m_JumpStands.empty() && rule.m_PartsRequests.empty());
}

TEST_F(RuleMatch, ARecordIsReplacedWithEachRoom) {
    GameRule_TM2& rule = GameRule_TM2::GetInstance();
    for (const bool isReloaded : {true, false, true}) {
        SCOPED_TRACE(isReloaded);
        if (isReloaded) LoadMap(kGameTypeTagging);
        PlayAndLeave(kGameTypeTagging);
        EXPECT_FALSE(rule.m_bBombScene);
        // Raised after the check, so the next pass finds it lowered only if the new room has reset
        // the rule, with or without a reload.
        rule.m_bBombScene = true;
    }
}

}  // namespace
