// The rule of the races.
#pragma once

#include "rules/ai_mode_rule.h"

class AIFlagObject;

class CGameRuleAIRacing : public CGameRule_AIMode {
public:
    static void AddFlagObject(AIFlagObject* flag);  ///< by the flags of a level, whatever rule is active
};
