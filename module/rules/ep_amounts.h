// What an event is worth in experience points, by the rules of the game type that is played.
#pragma once

/// `value` and `index` as in CEPMgr::CalcEventEP. 0 for an event that the game type doesn't pay. Not for matches
/// against monsters.
int GetEventEP(int event, int value, unsigned index);
