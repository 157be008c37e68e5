// Bombers in flight, for all modes that have air strikes.
#pragma once

#include "engine/types.h"

class CCharacter;

class FighterBomberManager {
public:
    static FighterBomberManager& GetInstance();

    void Update();  ///< at every update of the round manager, in matches against monsters
    void Clear();
    void StopOwner(HOBJECT owner);  ///< he leaves the match
    /// For a supply box of a match against monsters.
    void CallStrikeEC(CCharacter* owner, const LTVector& target, int bossDamage, int score);
};
