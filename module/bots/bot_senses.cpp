// Whom a bot sees and hears.
#include "bots/bot.h"
#include "character/find_character.h"

HOBJECT AIServerObject_Bot::FindAttackTarget(float radius, float cosineLimit, bool skipsBots) { return {}; }
bool AIServerObject_Bot::CanSeeTarget(HOBJECT object, float range, float cosineLimit) { return false; }
bool AIServerObject_Bot::HasLineOfSight(HOBJECT object) { return false; }
void AIServerObject_Bot::OnNoise(HOBJECT source, BotNoise kind) {}

CCharacter* AIServerObject_Bot::FindAttackTargetCharacter() const { return FindCharacterById(m_Fight.m_hTarget); }

bool AIServerObject_Bot::IsInAttackRange() const { return false; }
bool AIServerObject_Bot::IsTargetTooHigh() const { return false; }

void AIServerObject_Bot::TrackCharacter(HOBJECT object) {
    if (CCharacter* const character = FindCharacterById(object)) m_Fight.m_vTrackPosition = character->GetPosition();
}
