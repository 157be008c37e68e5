#include "bots/animation.h"

void BotAnimationController::Reset() {}
void BotAnimationController::Update() {}
bool BotAnimationController::IsBusy() const { return false; }
bool BotAnimationController::IsMeleeInProgress() const { return false; }
void BotAnimationController::PlayIdle(bool crouch, bool force) {}
void BotAnimationController::PlayMove(BotDirection direction, bool crouch, bool walk) {}
void BotAnimationController::PlayJumpOrCrouch(bool crouch) {}
void BotAnimationController::PlayReload(int shellStep) {}
void BotAnimationController::PlayShot() {}
void BotAnimationController::PlayMelee(std::uint16_t weaponId, HOBJECT target, int attackKind) {}
