// The air strike that the commander directs in the laser trap mission.
#pragma once

#include "modes/defence/air_strike.h"

inline constexpr std::uint16_t kAirStrikeDesignator = 1503;  ///< weapon id

/// The rule has one in each world.
class CKingsMode_AirStrikeManager : public CAI2DefenceWeapon_AirStrikeManager {
    void LoadTuning() override { ReadTuning("Kings_AirStrike", kAirStrikeDesignator); }
    void Launch(const CCharacter& player, const LTVector& target) override;
    void ApplyAreaDamage(const AreaDamage& area) override;
};
