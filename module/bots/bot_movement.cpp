// How a bot gets about.
#include "bots/bot.h"
#include "bots/jump.h"
#include "bots/other_bots.h"

void AIServerObject_Bot::SetMoveStance(BotStance stance, bool force) { m_Walk.m_eStance = stance; }
float AIServerObject_Bot::GetMoveSpeed(float speed) const { return speed; }
float AIServerObject_Bot::GetWeaponSpeedFactor() const { return 1; }
void AIServerObject_Bot::UpdateWalkAnimation() {}

std::optional<LTVector> AIServerObject_Bot::RequestPath(int pathPoint, BotStance stance) { return {}; }
std::optional<LTVector> AIServerObject_Bot::RequestPathToPosition(const LTVector& position, BotStance stance) {
    return {};
}
bool AIServerObject_Bot::StopMoving(BotStance stance) { return true; }
void AIServerObject_Bot::SetOnPath(bool onPath) { m_Walk.m_bOnPath = onPath; }
void AIServerObject_Bot::JumpToCurrentPoint() {}
void AIServerObject_Bot::JumpToPathPoint(int pathPoint) {}
bool AIServerObject_Bot::IsLinkJumpPending() const { return GetJump() && GetJump()->IsLinkJumpPending(); }
void AIServerObject_Bot::UpdateMovement(float seconds) {}
void AIServerObject_Bot::UpdateArrival() {}
LTVector AIServerObject_Bot::PredictPosition(bool stopsAtWalls) const { return {}; }
void AIServerObject_Bot::ChooseFacing(const LTVector& direction) {}

bool AIServerObject_Bot::IsReachable(const LTVector& from, const LTVector& to, bool check) { return true; }

AIServerObjectBase* AIServerObject_Bot::FindBlockingAIObject(const LTVector& from, const LTVector& to,
                                                             LTVector& position) {
    AIServerObject_Bot* const other = FindBotAt(to, *this);
    if (other) position = other->GetPosition();
    return other;
}

void AIServerObject_Bot::OnBlocked(const LTVector& direction) {}
