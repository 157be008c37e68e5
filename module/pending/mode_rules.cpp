// Rules of modes that aren't built yet. They change nothing in the rule that they stand on.
#include "modes/mode_rules.h"

#include "modes/aimode/ai_mode_rule_ex.h"

// Each use makes an unnamed class of its own, so modes sharing a Base still get separate rule
// objects. The function-local static is built on the first call and lives until program exit,
// which keeps the returned reference valid. Base must be GameRule or convert to it.
#define EMPTY_RULE(Mode, Base)                   \
    template <>                                  \
    [[gnu::weak]] GameRule& RuleObject<Mode>() { \
        static class : public Base {             \
        } rule;                                  \
        return rule;                             \
    }

// Stands on CGameRule_AIMode, so inherited calls run that rule's behaviour, not plain GameRule's.
EMPTY_RULE(CGameRuleAIRacing, CGameRule_AIMode)

EMPTY_RULE(CGameRuleGrenadeKnife, GameRule)
EMPTY_RULE(GameRule_AIBotTeamDeathMatch, GameRule)
EMPTY_RULE(GameRule_AIBot_TDMix, GameRule)
EMPTY_RULE(GameRule_BigHead, GameRule)
EMPTY_RULE(GameRule_CoinMode, GameRule)
EMPTY_RULE(GameRule_EscapeTeamMatch, GameRule)
EMPTY_RULE(GameRule_SheepMode, GameRule)
EMPTY_RULE(GameRule_SoccerMode, GameRule)
EMPTY_RULE(GameRule_WeaponMaster, GameRule)
EMPTY_RULE(GhostMatch2, GameRule)
EMPTY_RULE(SpecialRpgKnifeInfo, GameRule)
EMPTY_RULE(BotMode::GameRule_BotMode_TeamMatch, GameRule)
