// The tagging mode, for everybody outside it.
#pragma once

class CCharacter;

/// Nobody rescued him in time: this death adds to no streak of kills. False for null and for characters of other modes.
bool IsGroggyTimeOver(const CCharacter* victim);

/// Nobody has seen the GPS in this round yet.
void OnTaggingRoundStart();
