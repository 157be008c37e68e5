// What throws have in common. Body: throw.cpp
#pragma once

#include "engine/types.h"

class CCharacter;
class CPlayerObj;

/// A start that is too far from the thrower, or no place at all, becomes his position, or where he has died.
void KeepThrowNear(CPlayerObj& thrower, LTVector& start);

/// Something may still leave the hand of who has just died, or fallen.
bool MayThrow(const CPlayerObj& player);

/// A weapon that he has, or one of its parts.
bool CarriesPart(const CCharacter& character, int weaponId);
