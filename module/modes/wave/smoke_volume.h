// The cloud of a smoke grenade. Who stands in it isn't attacked by soldiers.
#pragma once

#include "engine/types.h"

#include <cstdint>

void CreateSmokeVolume(const LTVector& position, std::uint32_t lifeTime);  ///< ms
