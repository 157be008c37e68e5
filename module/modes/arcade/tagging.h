// The tagging mode, for everybody outside it.
#pragma once

#include "engine/types.h"

#include <cstdint>

class CCharacter;

inline constexpr std::uint16_t kGpsWeapon = 1541;  ///< weapon id. It lies in the place of the bomb

/// Nobody rescued him in time: this death adds to no streak of kills. False for null and for characters of other modes.
bool IsGroggyTimeOver(const CCharacter* victim);
/// He is down and may still be rescued.
bool IsGroggy(const CCharacter* character);

// The bomb of the match, in this mode: for the rule.
void OnTaggingBombPlanted();
void OnTaggingBombExploded(std::uint8_t team, std::uint8_t planter, const LTVector& position);
/// Nobody has seen the GPS in this round yet.
void OnTaggingRoundStart();
