// The weapon-master mode, for everybody outside it.
#pragma once

class CCharacter;

/// His head counts five times as large. False for null and for characters of other modes.
bool HasBigHeadMark(const CCharacter* character);
