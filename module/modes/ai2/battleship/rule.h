// BattleShip: a party holds its deck against rounds of monsters, and against two bosses.
#pragma once

#include "modes/ai2/rule.h"

#include <string>

class CGameRule_AI2BattleShip : public CGameRuleAI2Mode {
public:
    // What its bosses ask for.

    /// One monster that waits outside the level and looks that way: `Unpark` places it. Null when none can be made.
    AI2ServerObject* CreateAI2Object(const std::string& kind, const LTVector& direction);
    /// At most so many, each at a free start point of its kind. The leader may be null.
    void SpawnAtStartPoints(const std::string& kind, HOBJECT leader, int count);
    void StartBulletTime();  ///< the whole map goes on in slow motion
};
