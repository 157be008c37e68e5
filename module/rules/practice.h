// Matches that nobody plays for a result.
#pragma once

#include "shell/numbers.h"
#include "shell/room_info.h"

/// Somebody learns the game, or tries out weapons.
inline bool IsTraining() { return IsOneOf(GetGameType(), kGameTypeTutorial, kGameTypeWeaponTraining); }

/// Nor in a test room, which starts with whoever is there: tools may ask for anything.
inline bool IsPractice() { return IsTraining() || GetRoomInfo()->bStartWithAnyPlayer; }
