// The spy mode, for everybody outside it.
#pragma once

class CCharacter;

bool IsSpyMatch();  ///< the game type on a map that is made for it

/// Whether he is a spy who isn't exposed yet. False for null and for a character of another mode.
bool IsHiddenSpy(const CCharacter* character);
