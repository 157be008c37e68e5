#include "bots/aim.h"

void BotAimController::Reset() {}
void BotAimController::Update() {}
void BotAimController::SetTrackedTarget(HOBJECT object) { m_hTracked = object; }
void BotAimController::TrackFor(HOBJECT object, std::uint32_t duration) { m_hTracked = object; }
void BotAimController::AimAt(HOBJECT object) {}
void BotAimController::LookToward(const LTVector& direction) {}
