#include "modes/ai3/tower/bonus_patterns.h"

void LoadBonusRoundPatterns() {}
