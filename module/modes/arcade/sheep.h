// The sheep mode, for everybody outside it.
#pragma once

class CCharacter;

/// The last minute has begun, without guns. False for null and for characters of other modes.
bool HasOnlySheepWeapon(const CCharacter* character);
