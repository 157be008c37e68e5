// The captain match, for everybody outside it.
#pragma once

#include "protocol/captain_match.h"

#include <array>
#include <cstdint>

class CCharacter;

/// Four values of the user that the clients are told. Nothing for a character of another mode.
void SetCaptainMatchValues(CCharacter* character, const std::array<std::int16_t, 4>& values);

/// A CaptainState; none for null and for characters of other modes.
int GetCaptainState(const CCharacter* character);
int GetBattlePoints(const CCharacter* character);  ///< of the whole match; 0 for a character of another mode
