// The bottle that a Persona throws. Where it lands it sets a field on fire, unless he is dead by then.
#pragma once

#include "ai/scripted/projectile.h"

class PersonaFireBottleProjectile : public Wind_Projectile {
public:
    PersonaFireBottleProjectile();
    void Arrive() override;

    int m_nField = 0;
    int m_nThrower = -1;  ///< his AI index
};
