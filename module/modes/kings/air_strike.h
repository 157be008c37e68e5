// The air strike that the commander directs in the laser trap mission.
#pragma once

#include "engine/object.h"

class CCharacter;

/// The rule has one in each world.
class CKingsMode_AirStrikeManager : public BaseClass {
public:
    /// `aimingTime` in seconds. False when he can't reach the target.
    bool Fire(CCharacter* character, const LTVector& target, float aimingTime);
    void ClearStrikes();
};
