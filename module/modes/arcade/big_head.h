// The big-head mode, for everybody outside it.
#pragma once

class CPlayerObj;

/// Whether the player's team has its show time. False in every other mode.
bool IsTeamInShowTime(const CPlayerObj* player);
