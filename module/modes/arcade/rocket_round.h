// The special round with rockets and knives, for everybody outside it.
#pragma once

class CCharacter;

/// Whether luck has given him a second rocket for this life. False in every other mode.
bool HasBonusRocket(const CCharacter* character);
