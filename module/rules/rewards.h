// What a match, or a player's part in it, is worth at its end.
#pragma once

#include <cstdint>

// For the time since `joinTime`, in seconds of the match clock.

std::int16_t CalcPlayTimeReward(float joinTime);     ///< counts whole minutes
std::int16_t CalcPlaySecondsReward(float joinTime);  ///< for modes that pay for nothing else

// For the AI modes.

int CalcGameEndPointRewardDelta(int killCount, int killScore);
std::int16_t CalcAIMatchEP(int ep, int killCount);  ///< with those that are booked
std::int16_t CalcGameEndEP(int userNumber, int killCount);
std::int16_t CalcGameEndPoints2(int userNumber, int killCount, bool adjust);
