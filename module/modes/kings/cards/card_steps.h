// What several kinds of mission cards do alike. Only for them.
#pragma once

#include "engine/types.h"
#include "modes/kings/cards/loadouts.h"
#include "modes/kings/map_point.h"

#include <string>
#include <string_view>
#include <vector>

// What the level has for a mission.

/// The scripts name them with commas. Without such a value the points stay.
void ReadMissionPoints(const std::string& scriptValue, std::vector<int>& points);
const KingsMapPointRecord* FindMissionPoint(int point);  ///< reports one that is missing

/// Objects whose names end in the number: the first ones, at most so many.
std::vector<HOBJECT> FindMissionObjects(std::string_view name, int number, std::size_t most);
/// The same where the mission can't do without. Reports it when there are none.
std::vector<HOBJECT> NeedMissionObjects(std::string_view name, int number, std::size_t most);
void ShowMissionObject(HOBJECT object, bool shown);  ///< what isn't shown is in nobody's way
/// Tells all clients where one jumps higher, also if that is nowhere.
void SendJumpSpots(int set, std::size_t most);
