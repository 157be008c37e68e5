// The big-head mode, for everybody outside it.
#pragma once

class CCharacter;
class CPlayerObj;

/// Whether the player's team has its show time. False in every other mode.
bool IsTeamInShowTime(const CPlayerObj* player);
float GetShowTimeSpeedFactor();  ///< how much faster its players are then

bool IsBigHead(const CCharacter* character);         ///< as large as a head gets; false in every other mode
float GetBigHeadScale(const CCharacter* character);  ///< 1 for everybody else
