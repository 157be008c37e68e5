#include "bots/squads/mover.h"

#include "bots/squads/squad_bot.h"

namespace BotMode {

class ObjectMover {};

MoveController::MoveController(AIServerObject_Squad_Bot& bot) : m_Bot(bot) {}
MoveController::~MoveController() = default;

void MoveController::Init() {}
void MoveController::Update(float seconds) {}
void MoveController::Reset() {}
void MoveController::Stop() {}
void MoveController::SetDestination(const LTVector& position) {}
void MoveController::SetMoveStyle(BotStance style) {}
void MoveController::SetHoldFacing(bool hold) {}
void MoveController::JumpTo(const LTVector& from, const LTVector& to) {}
void MoveController::RandomJump() {}
void MoveController::OnLanded() {}
void MoveController::SetRandomJump(bool on, int percent) {}

LTVector MoveController::GetPosition() const { return m_Bot.GetPosition(); }
LTVector MoveController::GetVelocity() const { return {}; }
LTVector MoveController::GetDestination() const { return GetPosition(); }
bool MoveController::IsIdle() const { return true; }
bool MoveController::IsCrouching() const { return false; }
bool MoveController::IsJumping() const { return false; }
bool MoveController::IsRandomJumpOn() const { return false; }

}  // namespace BotMode
