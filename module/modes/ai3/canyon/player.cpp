/*
 * Registers the canyon's player class and sets its defence system to mode 4, over the 3 that the
 * base constructor has set before; the map point and gas calls change nothing.
 */
#include "modes/ai3/canyon/player.h"

#include "shell/class_registration.h"

REGISTER_CLASS(CAI3DezivIdovur_PlayerController);

CAI3DezivIdovur_PlayerController::CAI3DezivIdovur_PlayerController() { m_DefenceSystem.m_nMode = 4; }

void CAI3DezivIdovur_PlayerController::SetMapPoint(int point) {}
void CAI3DezivIdovur_PlayerController::WarpToMapPoint(int point) {}
void CAI3DezivIdovur_PlayerController::SetGasPoison(bool on, std::uint32_t duration, float value) {}
bool CAI3DezivIdovur_PlayerController::IsGasPoisoned() const { return false; }
