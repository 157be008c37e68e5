// What throws have in common. Body: throw.cpp
#pragma once

#include "engine/types.h"

class CPlayerObj;

/// A start that is too far from the thrower, or no place at all, becomes his position.
void KeepThrowNear(CPlayerObj& thrower, LTVector& start);
