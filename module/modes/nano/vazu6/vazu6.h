// The Vazu6 mode, for everybody outside it. All false for null and for characters of other modes.
#pragma once

class CCharacter;

bool IsDashing(const CCharacter* character);         ///< a human boss: he may be faster than everybody else
bool IsCutCoolingDown(const CCharacter* character);  ///< his skill carries him through the air
