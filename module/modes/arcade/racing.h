// The racing mode, for everybody outside it.
#pragma once

bool IsRacingMode();
void SetRacingFlag(int gameType);  ///< when a world has started: the room's record comes later
