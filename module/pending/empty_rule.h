// Rules of modes that aren't built yet. They change nothing in the rule that they stand on.
#pragma once

#include "modes/mode_rules.h"
#include "rules/game_rule.h"

#define EMPTY_RULE(Mode, Base)                   \
    template <>                                  \
    [[gnu::weak]] GameRule& RuleObject<Mode>() { \
        static class : public Base {             \
        } rule;                                  \
        return rule;                             \
    }
