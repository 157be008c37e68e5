#pragma once

#include "shell/numbers.h"

/// Chooses the client that drives the bots, and tells everybody. Also at every round start. Whoever is just leaving
/// can't do it, though his character is still there.
void FindAndSetAIControllerIndex(std::uint8_t leaver = kNoPlayer);
