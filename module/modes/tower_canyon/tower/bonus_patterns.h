// The ways that the penguin of the bonus stage may take.
#pragma once

#include <vector>

void LoadBonusRoundPatterns();  ///< from the scripts, for each match
/// Numbers of AI map nodes. Patterns count from 1; null for an unknown or empty one.
const std::vector<int>* GetBonusRoundPattern(int number);
int GetBonusRoundPatternCount();
