// Bombers in flight, for all modes that have air strikes.
#pragma once

#include "engine/types.h"

class FighterBomberManager {
public:
    static FighterBomberManager& GetInstance();

    void Clear();
    void StopOwner(HOBJECT owner);  ///< he leaves the match
};
