#include "bots/jump.h"

#include "bots/bot.h"

namespace AIBot {

bool JumpController_Bot::IsLinkJumpPending() const { return false; }
void JumpController_Bot::JumpTowardGoal() {}
void JumpController_Bot::JumpAlongLink(const LTVector& target) {}
void JumpController_Bot::StartParabola(const LTVector& from, const LTVector& to) {}

void JumpController_Bot::Land() {
    m_eAirState = BotAirState::OnLand;
    m_Bot.m_Walk.m_vVelocity = {};
}

void JumpController_Bot::Update(float seconds) {}

}  // namespace AIBot
