// What the end-of-match report says of a player of the Wave modes.
#pragma once

#include <cstdint>

class CCharacter;
struct GameEndImage;
struct PlayerReplicationInfo;
struct ReportedWaveStats;

/// His level, card and counters; level 1 and nothing else without a record.
void FillWavePlayer(GameEndImage& report, int slot, const PlayerReplicationInfo* player);

ReportedWaveStats MakeWaveStats(const CCharacter& character);

/// The minutes that are reported, with what a victory adds. `played` is taken whole or rounded by the caller.
std::int16_t GetWaveMinutes(int played, bool hasWon, float minutes, int characters, int level);
