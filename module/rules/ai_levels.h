// Numbers of the matches against monsters, and what the host tables say about their levels. A row that isn't there is
// false.
#pragma once

#include "engine/host_table.h"

#include <cstdint>

/// The slots of the players.
inline constexpr std::uint8_t kFirstAIModeSlot = 8, kLastAIModeSlot = 12;

/// A monster's death counts for the players: the round's deaths of their team.
enum AITeam : std::uint8_t { kMonsterTeam = 0, kPlayerTeam = 1 };

/// What the current map is at the room's difficulty: "stage_kind" of FindAIMap.
enum AIStageKind : int {
    kStageGray = 4,        ///< its last level is gray
    kStageFalling = 5,     ///< monsters fall from above
    kStageBackground = 6,  ///< its first level leaves something in the background
    kStageArena = 7,
    kStageFinal = 9,
};

bool HasAILevels();  ///< the table of levels is there
HostRow FindAILevel(int level);
HostRow FindAIBonusMission(int level);
HostRow FindAISection();  ///< of the current map and stage
/// Of the current map at the room's difficulty.
HostRow FindAIMap();

// The two levels that are timed by themselves. The boss's one is, in its hard stage.
inline constexpr int kLevelBeforeBoss = 30;
inline constexpr int kBossLevel = 31;
inline constexpr int kHardBossStage = 5;
inline constexpr int kHardFinalLevel = 7;  ///< the last one of kStageFinal at the highest difficulty

/// How a bonus mission goes, as the clients hear it.
enum MissionResult : int { kMissionStarted = 1, kMissionWon = 2, kMissionLost = 3 };

/// What a level pays is a tenth of the points that the characters keep.
int ToAIPoints(double reward);
int ToLives(int tableValue);  ///< they travel with 8 bits
