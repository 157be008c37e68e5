// Ropes on which players slide down.
#pragma once

#include "engine/types.h"

/// Removes areas and ropes when the last client has left.
void DestroyAllRappelAreas();

/// Tells a joining client of the sliding walls.
void SendAllSlidingWallNodes(HCLIENT client);
