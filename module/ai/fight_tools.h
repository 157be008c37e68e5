// What the source files of a monster's fights share.
#pragma once

#include "ai/server_object.h"

/// Number of its model's animation for that kind; -1 for none.
int FindAIAnimation(const AIServerObject& monster, int kind);
std::uint16_t GetWeaponIdInHand(const AIServerObject& monster);  ///< kNoWeapon for none
LTVector GetForward(const AIServerObject& monster);
void RestartOwnTimer(TimeController* timer, int milliseconds);  ///< nothing for a null one
int ToWholeDamage(double amount);  ///< cut toward zero; what is too much stays the most there is

/// Hits whoever is in reach of its weapon. False when it can't attack at all.
bool StrikeTarget(AIServerObject& monster, const AITargetRecord& target, const DamageStruct& blow);

/// Breaks off the skill in use, and tells the clients.
void BreakOffSkill(AIServerObject& monster);
void EndSkills(AIServerObject& monster);  ///< that one first, then all others that run

/// A round kick throws it back. A higher `step` tells light and heavy monsters further apart.
void ThrowBack(AIServerObject& monster, HOBJECT attacker, float step);
void HealByVVIPBuff(CCharacter& character);

/// Cause of the death of one that stands where nobody can stand. However tough it is, it dies.
inline constexpr int kKilledByLevel = 1;

/// Enough to kill it.
float GetFatalDamage(int health);
