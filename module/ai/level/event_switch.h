// Switches that a map's events name, but the level doesn't have.
#pragma once

#include "engine/types.h"

#include <string_view>

/// Off at first. Use, Release and ToggleSwitch act on it, and LevelObject::IsSwitchedOn answers for it.
HOBJECT CreateEventSwitch(std::string_view name);
