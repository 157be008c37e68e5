#include "modes/aimode/ai_mode_player.h"

#include "shell/globals.h"

AIModePlayerController::~AIModePlayerController() = default;

/// Monsters find players by their kind.
void AIModePlayerController::InitialUpdate(void* data, float value, bool aiObject) {
    CPlayerObj::InitialUpdate(data, value, aiObject);
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindPlayer, kKindPlayer);
}

int AIModePlayerController::GetGrowthBonus(int kind) {
    return kind == 0 && m_Boost.m_bActive ? TruncateToInt32((GetBoostDamageFactor() - 1) * 100.0) : 0;
}
