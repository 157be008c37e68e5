#include "modes/aimode/ai_mode_player.h"

AIModePlayerController::~AIModePlayerController() = default;

int AIModePlayerController::GetGrowthBonus(int kind) {
    return kind == 0 && m_Boost.m_bActive ? TruncateToInt32((GetBoostDamageFactor() - 1) * 100.0) : 0;
}
