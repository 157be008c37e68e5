// Monsters that call others.
#pragma once

#include <string_view>

class AI3ServerObject;
struct LTRotation;
struct LTVector;

/// Of the row of host table 22, with the scripts of that name, not placed yet: `CAI3Base_GameRule::SpawnAtGroupPoint`
/// or the manager's `PlaceAt` do that. Null when there is none to have, which the log has named.
AI3ServerObject* CreateMinion(int kindId, std::string_view name);
void EarnsNothing(AI3ServerObject& minion);  ///< neither its death nor its wounds; after it has been placed

/// All in one. It doesn't count for the level either.
AI3ServerObject* CallMinion(int kindId, std::string_view name, const LTVector& position, const LTRotation& rotation);
