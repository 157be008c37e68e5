// What players gather in the modes of sheep, big heads and coins.
#pragma once

class CCharacter;

int GetShownScore(const CCharacter* character);  ///< 0 for a character of another mode
