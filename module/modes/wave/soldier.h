// The computer-controlled soldiers of the Wave mode, for everybody outside it.
#pragma once

#include <cstdint>

class AIServerObjectBase;

/// Whether it is one that fights on that team's side. False for all other objects.
bool IsWaveSoldierOfTeam(const AIServerObjectBase& object, std::uint8_t team);
