// Ropes on which players slide down.
#pragma once

#include "engine/types.h"

/// Tells a joining client of the sliding walls.
void SendAllSlidingWallNodes(HCLIENT client);
