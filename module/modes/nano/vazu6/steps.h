// What the sources of the Vazu6 rule share.
#pragma once

#include "engine/host_table.h"
#include "engine/types.h"

#include <cstdint>
#include <string_view>

inline constexpr float kDecisionWait = 20;  ///< until the first mutants are chosen, seconds
inline constexpr float kEndWait = 5;        ///< after a round, seconds

enum HelpKind : std::uint8_t;

/// To everybody for a null client.
void SendVazu6Help(HelpKind kind, float value, HCLIENT client);

HostRow GetPlayerCountRow(int players);  ///< of the match's table

/// Experience for points, by how many have played. Nothing for less than no points.
int GetExperienceOfPoints(int points, int players);

/// A line in the day's file, which is only written where somebody has made the folder.
void WriteMatchLog(std::string_view text);
