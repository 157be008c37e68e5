/*
 * Checks which rule object is chosen for a game type, sub-type and kind of map. Rules are compared
 * by address, which works because RuleObject hands out the same object for a type at each call.
 * Select passes the two types in before it asks for the rule, and its selector is new each time,
 * so no case depends on the one before.
 */
#include "rules/rule_selector.h"

#include "modes/mode_rules.h"
#include "shell/map_kinds.h"
#include "shell/numbers.h"

namespace {

constexpr int kNoMap = -1;

GameRule* Select(int gameType, int mapKind, std::uint8_t subType = 0) {
    GameRuleSelector selector;
    selector.SetGameType(gameType);
    selector.SetSubType(subType);
    return selector.Select(mapKind);
}

TEST(RuleSelector, ChoosesByGameTypeAndMap) {
    struct Case {
        int gameType, mapKind;
        GameRule* expected;
        std::uint8_t subType = 0;
    };
    // NoneGameRule and null are different answers: team match and type 37 get the former, while a
    // spy game without a map of its own gets null, which a caller has to handle. Sub-type 7
    // changes the rule on the broken station, and the soccer map overrules sheep but not wave.
    const Case cases[] = {
        {kGameTypeTeamMatch, kNoMap, &RuleObject<NoneGameRule>()},
        {kGameTypeNano3, kNoMap, &RuleObject<NoneGameRule>()},
        {37, kNoMap, &RuleObject<NoneGameRule>()},
        {kGameTypeAI, kNoMap, &RuleObject<CGameRule_AIMode>()},
        {kGameTypeAI, kMapKindRacing, &RuleObject<CGameRuleAIRacing>()},
        {kGameTypeAI, kMapKindBossArena, &RuleObject<BossarenaGameRule>()},
        {kGameTypeAI2, kMapKindBrokenStation, &RuleObject<CGameRuleAI2Mode>()},
        {kGameTypeAI2, kMapKindBrokenStation, &RuleObject<CGameRuleAI2Mode_BrokenStationHard>(), 7},
        {kGameTypeAI3, kNoMap, &RuleObject<CAI3RiveRariv_GameRule>()},
        {kGameTypeAI3, kMapKindCanyon, &RuleObject<CAI3DezivIdovur_GameRule>()},
        {kGameTypeSpy, kMapKindSpy, &RuleObject<Spy::GameRule_Spy>()},
        // Some maps have a rule of their own, but not every game type gives way to it.
        {kGameTypeSheep, kMapKindSoccer, &RuleObject<GameRule_SoccerMode>()},
        {kGameTypeWave, kMapKindSoccer, &RuleObject<WaveGameInfo>()},
        {kGameTypeZeda4Expansion, kMapKindRocketAndKnife, &RuleObject<SpecialRpgKnifeInfo>()},
        {kGameTypeSpy, kMapKindNeckAttack, &RuleObject<CGameRuleTwistNeck>()},
        {kGameTypeSpy, kNoMap, nullptr},
        {kGameTypeAI2, kMapKindCanyon, nullptr},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Select(c.gameType, c.mapKind, c.subType), c.expected) << c.gameType << " on map kind " << c.mapKind;
}

}  // namespace
