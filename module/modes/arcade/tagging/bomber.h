// The bombers that the GPS calls. They only put on a show: who has won is settled when they start.
#pragma once

#include "modes/wave/strikes/fighter_bomber.h"

class FighterBomberTM2 : public FighterBomber {
public:
    void StartRun(std::uint8_t team, const LTVector& target);
    void Update() override;
    void ApplyOwnDamage() override;
};
