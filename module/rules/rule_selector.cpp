/*
 * Picks the rule that governs the match from the game type, the sub type and the kind of the
 * current map. Two tables are searched from top to bottom, first the one by map, then the one by
 * game type; each line names its rule through a function that is called when the line wins.
 * GetGameRule keeps the last answer and searches again once one of the three values differs, so
 * nobody has to report a change. The class lookups and the round end checker start from that
 * answer and have defaults for a null rule.
 */
#include "rules/rule_selector.h"

#include "data/map_bute.h"
#include "modes/mode_rules.h"
#include "nav/hard_file_names.h"
#include "rules/round_end_checker.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/numbers.h"
#include "shell/utils.h"

#include <set>

namespace {

using GetRule = GameRule& (*)();

constexpr int kAny = -1;
constexpr int kHardSubType = 7;

struct RuleChoice {
    int gameType;
    int mapKind;
    GetRule rule;
    int subType = kAny;
};

/// The first line that fits counts.
constexpr RuleChoice kRulesByGameType[] = {
    {kGameTypeAI, kMapKindRacing, RuleObject<CGameRuleAIRacing>},
    {kGameTypeAI, kMapKindBossArena, RuleObject<BossarenaGameRule>},
    {kGameTypeAI, kAny, RuleObject<CGameRule_AIMode>},
    {kGameTypeZeda4Expansion, kAny, RuleObject<GameRule_Zeda4ModeExpansion>},
    {kGameTypeWave, kAny, RuleObject<WaveGameInfo>},
    {kGameTypeGhostElimination, kAny, RuleObject<GhostMatch2>},
    {kGameTypeGhostInjection, kAny, RuleObject<GhostMatch2>},
    {kGameTypeVazu6, kAny, RuleObject<GameRule_Vazu6>},
    {kGameTypeSuperSoldierTD, kAny, RuleObject<SuperSoldierTDGameInfo>},
    {kGameTypeLightTeamMatch, kAny, RuleObject<GameRule_LightTeamMatch>},
    {kGameTypeSpy, kMapKindSpy, RuleObject<Spy::GameRule_Spy>},
    {kGameTypeCaptainMatch, kAny, RuleObject<GameRule_CaptainMatch>},
    {kGameTypeAI2, kMapKindBrokenStation, RuleObject<CGameRuleAI2Mode_BrokenStationHard>, kHardSubType},
    {kGameTypeAI2, kMapKindBrokenStation, RuleObject<CGameRuleAI2Mode>},
    {kGameTypeAI2, kMapKindShipyard, RuleObject<CShipyard_GameRuleAI2Mode>},
    {kGameTypeAI2, kMapKindBattleShip, RuleObject<CGameRule_AI2BattleShip>},
    {kGameTypeSuperSoldierTM, kAny, RuleObject<SuperSoldierTMGameInfo>},
    {kGameTypeBotDeathMatch, kAny, RuleObject<GameRule_AIBotTeamDeathMatch>},
    {kGameTypeSheep, kAny, RuleObject<GameRule_SheepMode>},
    {kGameTypeBotMixedMatch, kAny, RuleObject<GameRule_AIBot_TDMix>},
    {kGameTypeKings, kAny, RuleObject<GameRule_KingsMode>},
    {kGameTypeTagging, kAny, RuleObject<GameRule_TM2>},
    {kGameTypeAI3, kMapKindCanyon, RuleObject<CAI3DezivIdovur_GameRule>},
    {kGameTypeAI3, kAny, RuleObject<CAI3RiveRariv_GameRule>},
    {kGameTypeBotTeamMatch, kAny, RuleObject<BotMode::GameRule_BotMode_TeamMatch>},
    {kGameTypeCoin, kAny, RuleObject<GameRule_CoinMode>},
    {kGameTypeBigHead, kAny, RuleObject<GameRule_BigHead>},
    {kGameTypeEscapeTeamMatch, kAny, RuleObject<GameRule_EscapeTeamMatch>},
    {kGameTypeWeaponMaster, kAny, RuleObject<GameRule_WeaponMaster>},
};

/// Maps with a rule of their own, in all game types but those that keep theirs.
constexpr RuleChoice kRulesByMap[] = {
    {kAny, kMapKindRocketAndKnife, RuleObject<SpecialRpgKnifeInfo>},
    {kAny, kMapKindSoccer, RuleObject<GameRule_SoccerMode>},
    {kAny, kMapKindNeckAttack, RuleObject<CGameRuleTwistNeck>},
    {kAny, kMapKindGrenadeAndKnife, RuleObject<CGameRuleGrenadeKnife>},
};

bool KeepsItsRule(int gameType) { return HasTrait(gameType, kKeepsItsRule); }

const ClassDef* FindClassOr(const char* name, const char* usual) {
    const ClassDef* found = g_pServer->FindClass(name);
    return found ? found : g_pServer->FindClass(usual);
}

}  // namespace

template <>
GameRule& RuleObject<NoneGameRule>() {
    static NoneGameRule rule;
    return rule;
}

GameRuleSelector& GameRuleSelector::GetInstance() {
    static GameRuleSelector selector;
    return selector;
}

// All three must agree. Sub type 7 on another map, or in another game type, leaves the file names
// given to the two methods below as they are.
bool GameRuleSelector::IsHardDefence(int mapKind) const {
    return m_nGameType == kGameTypeAI2 && mapKind == kMapKindBrokenStation && m_nSubType == kHardSubType;
}

void GameRuleSelector::ApplyHardMapFileName(std::string& file, int mapKind) const {
    if (IsHardDefence(mapKind)) MakeHardDatFileName(file);
}

void GameRuleSelector::ApplyHardNavMeshFileName(std::string& file, int mapKind, int wallVariant, bool wall) const {
    if (IsHardDefence(mapKind)) MakeHardNavFileName(file, wallVariant, wall);
}

// The map comes first and hides the rule of the game type: without the trait, a map of
// kMapKindSoccer gives GameRule_SoccerMode in whatever sub type. The pointer leads to a shared
// object, which the caller must not delete.
GameRule* GameRuleSelector::Select(int mapKind) const {
    if (!KeepsItsRule(m_nGameType)) {
        for (const RuleChoice& choice : kRulesByMap)
            if (choice.mapKind == mapKind) return &choice.rule();
    }
    // Special lines must stay above general ones, as the first fit ends the search. With
    // kGameTypeAI2 on kMapKindBrokenStation, sub type 7 stops at the hard rule, while sub type 3
    // passes that line and gets CGameRuleAI2Mode from the next.
    for (const RuleChoice& choice : kRulesByGameType) {
        if (choice.gameType != m_nGameType) continue;
        if (choice.mapKind != kAny && choice.mapKind != mapKind) continue;
        if (choice.subType == kAny || choice.subType == m_nSubType) return &choice.rule();
    }
    // No line has fitted. These two game types have lines for certain maps only, so elsewhere they
    // give null, which callers must check for; other types get NoneGameRule.
    const bool needsItsMap = IsOneOf(m_nGameType, kGameTypeSpy, kGameTypeAI2);
    return needsItsMap ? nullptr : &RuleObject<NoneGameRule>();
}

int GetCurrentMapKind() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return map ? map->MapRuleSubType : -1;
}

std::vector<GameRule*> GetAllGameRules() {
    // A set, because GhostMatch2 stands in the table twice and must be listed once. The result is
    // ordered by address, so nothing may depend on the order of the tables.
    std::set<GameRule*> rules = {&RuleObject<NoneGameRule>()};
    for (const RuleChoice& choice : kRulesByGameType) rules.insert(&choice.rule());
    for (const RuleChoice& choice : kRulesByMap) rules.insert(&choice.rule());
    return {rules.begin(), rules.end()};
}

/// Asked many times in each frame: the last answer holds until the game type or the map has changed.
GameRule* GetGameRule() {
    struct Question {
        int gameType, subType, mapKind;
        bool operator==(const Question&) const = default;
    };
    // No real question equals this start value, as the sub type is a byte and can't be -1. So the
    // first call searches.
    static Question s_Last{-1, -1, -1};
    static GameRule* s_pAnswer = nullptr;
    const GameRuleSelector& selector = GameRuleSelector::GetInstance();
    const Question question{selector.m_nGameType, selector.m_nSubType, GetCurrentMapKind()};
    // The questions are compared, not the answers: a null answer is kept like any other and isn't
    // searched for again in each frame.
    if (question != s_Last) {
        s_pAnswer = selector.Select(question.mapKind);
        s_Last = question;
    }
    return s_pAnswer;
}

const ClassDef* GetPlayerClassHandle() {
    GameRule* rule = GetGameRule();
    return FindClassOr(rule ? rule->GetPlayerClass() : "CPlayerObj", "CPlayerObj");
}

const ClassDef* GetAIClassHandle() {
    GameRule* rule = GetGameRule();
    return FindClassOr(rule ? rule->GetAIClass() : "CAIObj", "CAIObj");
}

std::unique_ptr<Event::RoundEndChecker> CreateRoundEndChecker() {
    GameRule* rule = GetGameRule();
    // A rule returns null to leave the condition to the default. The checker then owns the
    // condition, and the caller owns the checker.
    std::unique_ptr<Event::RoundEndBase> condition = rule ? rule->GetRoundEndCondition() : nullptr;
    if (!condition) condition = std::make_unique<Event::RoundEnd_Default>();
    auto checker = std::make_unique<Event::RoundEndChecker>();
    checker->AddCondition(std::move(condition));
    return checker;
}
