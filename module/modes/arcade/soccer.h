// The soccer mode, for everybody outside it.
#pragma once

#include "engine/types.h"

#include <cstdint>

bool IsSoccerMap();
bool IsSoccerGoalPending();  ///< after a goal: no damage, no pick-up, no further goal. False without the mode

// Nothing without the mode and its ball.

void PlaceSoccerBall(std::uint8_t slot, const LTVector& position);  ///< that player has let go of it there
void KickSoccerBall(const LTRotation& rotation);                    ///< it rolls where he looks
