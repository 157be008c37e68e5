/*
 * Keeps the patterns in one object that loading, lookup and count share; load before asking for
 * either.
 */
#include "modes/tower_canyon/tower/bonus_patterns.h"

#include "ai/manager/bonus_patterns.h"

namespace {

BonusRoundPatterns s_Patterns("AI3_RiveRariv");

}  // namespace

void LoadBonusRoundPatterns() { s_Patterns.Read(); }
const std::vector<int>* GetBonusRoundPattern(int number) { return s_Patterns.Find(number); }
int GetBonusRoundPatternCount() { return s_Patterns.GetCount(); }
