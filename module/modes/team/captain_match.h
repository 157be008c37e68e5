// The captain match, for everybody outside it.
#pragma once

#include <array>
#include <cstdint>

class CCharacter;

/// Four values of the user that the clients are told. Nothing for a character of another mode.
void SetCaptainMatchValues(CCharacter* character, const std::array<std::int16_t, 4>& values);

int GetBattlePoints(const CCharacter* character);  ///< of the whole match; 0 for a character of another mode
