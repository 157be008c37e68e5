// Who stands in a part of the level.
#pragma once

#include "shell/math.h"
#include "shell/numbers.h"

#include <cstdint>

/// Whether an object reaches into the box. Touching isn't enough.
bool IsObjectInBox(HOBJECT object, const Box& box);

/// Whether the body of an object reaches into the sphere. Touching is enough.
bool IsObjectInSphere(HOBJECT object, const LTVector& centre, float radius);

/// Whether a living player of the team, or any for kNoTeam, touches the box.
bool IsCharacterInBox(const Box& box, std::uint8_t team = kNoTeam);
