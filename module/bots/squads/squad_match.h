// What squads and their bots ask and tell their match.
#pragma once

#include "engine/types.h"

class AIBotPointFlag;
class CWeapon;

CWeapon* FindDroppedC4();  ///< null while somebody carries it, or has planted it
void CountSquadGrenade();  ///< for the report; nothing in other matches

/// The flag point at a bomb site: 0 is the first site, any other number the last one. Null where the map has none.
AIBotPointFlag* FindSitePoint(int site);
int FindNearestSite(const LTVector& place);  ///< 0 or 1: the last one only when it is nearer
