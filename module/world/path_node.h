// Nodes of the ways on which clients carry players: over a trick, or from a jump stand.
#pragma once

#include "engine/types.h"

#include <vector>

/// From one index to the other. Of several courses with such nodes it is the one that comes nearest to `place`; empty
/// when the level has none.
std::vector<LTVector> FindPath(int firstIndex, int lastIndex, const LTVector& place);
