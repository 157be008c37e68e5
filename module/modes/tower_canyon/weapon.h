// The base of the weapons of tower and canyon. Their scripts hear of each shot.
#pragma once

#include "ai/scripted/weapon.h"

class AI3Weapon : public AIWeaponEx {
public:
    void Fire() override;
    void FireFromSocket(int attack) override;
};
