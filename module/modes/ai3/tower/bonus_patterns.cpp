#include "modes/ai3/tower/bonus_patterns.h"

void LoadBonusRoundPatterns() {}
const std::vector<int>* GetBonusRoundPattern(int number) { return nullptr; }
int GetBonusRoundPatternCount() { return 0; }
