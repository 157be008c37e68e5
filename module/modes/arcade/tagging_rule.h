// The rule of the tagging mode.
#pragma once

#include "rules/game_rule.h"
#include "shell/numbers.h"

#include <cstdint>

struct TaggingMatch {
    bool m_bGpsActive = false;
    bool m_bGpsExpired = false;  ///< its time is over. A planted bomb clears this, and so does the end of a round
    bool m_bBombScene = false;   ///< the bombers are on their way
    std::uint8_t m_nBombWinner = kNoTeam;
};

class GameRule_TM2 : public RuleOfMatch<GameRule, TaggingMatch> {
public:
    static GameRule_TM2& GetInstance();
};
