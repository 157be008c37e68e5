// What the host tables say about the levels of a match against monsters. A row that isn't there is false.
#pragma once

#include "engine/host_table.h"

bool HasAILevels();  ///< the table of levels is there
HostRow FindAILevel(int level);
HostRow FindAIBonusMission(int level);
HostRow FindAISection();  ///< of the current map and stage
/// Of the current map at the room's difficulty.
HostRow FindAIMap();

inline constexpr int kBossLevel = 31;

/// How a bonus mission goes, as the clients hear it.
enum MissionResult : int { kMissionStarted = 1, kMissionWon = 2, kMissionLost = 3 };

/// What a level pays is a tenth of the points that the characters keep.
int ToAIPoints(double reward);
