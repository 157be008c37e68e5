// The racing mode, for everybody outside it.
#pragma once

#include "engine/types.h"

class CPlayerObj;

bool IsRacingMode();
void SetRacingFlag(int gameType);  ///< when a world has started: the room's record comes later
bool IsFirstCheckPointPass(HOBJECT volume);  ///< false for what is no checkpoint
void RideTrick(CPlayerObj& player);          ///< the one that he has reached carries him; nothing elsewhere
