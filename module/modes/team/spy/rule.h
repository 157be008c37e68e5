// The rule of the spy match. Each team may have a spy among the others, who wears the looks and the call name of the
// other spy; nobody is known by his own name.
#pragma once

#include "modes/team/spy/player.h"
#include "modes/team/spy/quests.h"
#include "rules/game_rule.h"

namespace Spy {

class GameRule_Spy : public GameRule {
public:
    static GameRule_Spy& GetInstance();

    // What the players and their quests tell it.

    void OnSpyStateChanged(std::uint8_t player, SpyState state);
    void OnQuestResult(HOBJECT player, int kind, Quest::Result result);
};

}  // namespace Spy
