// A bomb that a buff carries: it goes off at the buff's end.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>

struct TimeBombParameters {
    std::uint16_t m_nWeaponId = kNoWeapon;
    float m_fDamage = 0;
    float m_fRadius = 0;        ///< cm
    std::int32_t m_nTeam = -1;  ///< whose enemies it hurts; -1: nobody
    bool m_bFollow = false;     ///< it moves with its target
    LTVector m_vPosition;
    LTRotation m_rRotation;
};
