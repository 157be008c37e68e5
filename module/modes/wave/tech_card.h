// The tech cards of the Wave modes.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>

/// A player's card in force.
class TechCard {
public:
    virtual ~TechCard() = default;

    virtual int GetMaxCharges() const { return 0; }

    std::uint16_t m_wCardWeapon = kNoWeapon;  ///< id of the weapon that it gives
    bool m_bActivating = false;               ///< a use has begun and is not finished
    bool m_bUsesCharges = false;              ///< they stand for the ammunition of its weapon
};

TechCard* FindTechCard(HOBJECT player);  ///< null without a card, so in every other mode
