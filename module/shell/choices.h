// What a level designer can choose for some properties. The place in a list is the number that stands for the text.
#pragma once

#include <span>
#include <string_view>

inline constexpr const char* kRealityOptions[] = {"None", "A", "B", "C", "D", "E"};
inline constexpr const char* kCreepWeapons[] = {"Mortar", "Buff", "ARMOR", "LAPTOP", "MEDICAL", "Random"};
inline constexpr const char* kTowerGroups[] = {"Normal_Group1", "Normal_Group2", "Hummer"};
inline constexpr const char* kTowerMapKinds[] = {"Nangpa_La", "OneWay", "None"};
inline constexpr const char* kBaseCampTypes[] = {"NangpaLa", "OneWay"};
inline constexpr const char* kLineTypes[] = {"None", "Left", "Mid", "Right"};
inline constexpr const char* kExplodeTypes[] = {"Drum", "Box", "Generator"};

/// Letter case doesn't matter. -1 for a text that isn't in the list.
int FindChoice(std::span<const char* const> choices, std::string_view text);
