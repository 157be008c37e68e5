// What squads and their bots ask and tell their match.
#pragma once

class CWeapon;

CWeapon* FindDroppedC4();  ///< null while somebody carries it, or has planted it
void CountSquadGrenade();  ///< for the report; nothing in other matches
