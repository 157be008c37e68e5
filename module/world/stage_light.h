// Lights of a level that its events move and change. Clients know each by its number.
#pragma once

#include "engine/types.h"

#include <cstdint>

/// The first light of that number, null for none.
HOBJECT FindStageLight(std::uint16_t index);
