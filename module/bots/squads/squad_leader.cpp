// What a squad lets its leader do.
#include "bots/squads/squad.h"
#include "bots/squads/squad_bot.h"

// During a jump the whole order is dropped, the facing included. The squad has to give it again
// after the landing.
void CSquadAIServerObject::MoveLeaderTo(const LTVector& position, bool holdFacing) {
    AIServerObject_Squad_Bot* const bot = GetBot();
    if (!bot || bot->GetMoveController().IsJumping()) return;
    // An order to go where the bot already stands sets no destination, but its facing still
    // applies.
    if (position != bot->GetPosition()) bot->GetMoveController().SetDestination(position);
    bot->GetMoveController().SetHoldFacing(holdFacing);
}

void CSquadAIServerObject::StopLeader() {
    if (AIServerObject_Squad_Bot* const bot = GetBot()) bot->GetMoveController().Stop();
}

// Can be called repeatedly: PrepareGrenadeThrow ignores the request while the grenade state is
// active or being entered.
void CSquadAIServerObject::ThrowLeaderGrenade() {
    if (AIServerObject_Squad_Bot* const bot = GetBot()) bot->PrepareGrenadeThrow(m_rGrenadeRotation, m_vGrenadeTarget);
}

void CSquadAIServerObject::EndLeaderGrenade() {
    if (AIServerObject_Squad_Bot* const bot = GetBot()) bot->EndGrenadeStance();
}

void CSquadAIServerObject::SetLeaderMoveStyle(BotStance style) {
    if (AIServerObject_Squad_Bot* const bot = GetBot()) bot->SetMoveStance(style, false);
}

// A squad without a bot answers None, so callers must not take the result for a real stance.
BotStance CSquadAIServerObject::GetLeaderMoveStyle() const {
    const AIServerObject_Squad_Bot* const bot = GetBot();
    return bot ? bot->GetMoveStance() : BotStance::None;
}

void CSquadAIServerObject::SetLeaderRandomJump(bool on, int percent) {
    if (AIServerObject_Squad_Bot* const bot = GetBot()) bot->GetMoveController().SetRandomJump(on, percent);
}

bool CSquadAIServerObject::IsLeaderRandomJumpOn() const {
    const AIServerObject_Squad_Bot* const bot = GetBot();
    // Without a bot the answer is false, the same as for a bot whose random jumps are off.
    return bot && bot->GetMoveController().IsRandomJumpOn();
}
