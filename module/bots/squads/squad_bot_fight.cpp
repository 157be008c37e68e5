// Whom a squad bot sees, its shots and its grenades.
#include "bots/squads/squad_bot.h"

HOBJECT AIServerObject_Squad_Bot::FindAttackTarget(float radius, float cosineLimit, bool skipsBots) {
    return AIServerObject_Bot::FindAttackTarget(radius, cosineLimit, skipsBots);
}

bool AIServerObject_Squad_Bot::HasLineOfSight(HOBJECT object) { return AIServerObject_Bot::HasLineOfSight(object); }
void AIServerObject_Squad_Bot::SetAttackTarget(HOBJECT object) { AIServerObject_Bot::SetAttackTarget(object); }
bool AIServerObject_Squad_Bot::ThrowGrenadeWithRotation(const LTRotation& rotation) { return false; }
std::optional<LTVector> AIServerObject_Squad_Bot::FindEnemyDirection(float radius) const { return {}; }

void AIServerObject_Squad_Bot::PrepareGrenadeThrow(const LTRotation& rotation, const LTVector& target) {
    m_rGrenadeRotation = rotation;
    m_vGrenadeTarget = target;
}

void AIServerObject_Squad_Bot::ThrowPreparedGrenade() {}
void AIServerObject_Squad_Bot::FinishGrenadeAttack() {}
