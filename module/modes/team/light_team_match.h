// The light team match, for everybody outside it.
#pragma once

class CCharacter;

/// Whether he was the last one of his team and has killed three since. False for null and in other modes.
bool IsLastOneManThreeKill(const CCharacter* character);
