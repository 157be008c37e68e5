// What many skills do alike.
#pragma once

#include "engine/types.h"

#include <algorithm>
#include <cstdint>
#include <string_view>

class AIServerObject;
class CCharacter;
class SLNode;

void AnnouncePhase(const AIServerObject* owner, std::uint32_t skillType, int phase);

// Milliseconds. A span below 0 is 0.

constexpr std::uint32_t ToSpan(int milliseconds) { return static_cast<std::uint32_t>(std::max(milliseconds, 0)); }
bool HasPassed(std::uint32_t since, std::int64_t span);  ///< since a reading of the clock

// Animations on the owner's main tracker.

bool IsOwnerAnimationDone(const AIServerObject& owner);  ///< false while none plays
/// Nothing for an empty name.
void PlaySkillAnimation(AIServerObject& owner, std::string_view name, bool looping);
void PlayOnBothTrackers(AIServerObject& owner, std::string_view name, bool looping);        ///< the same
std::uint32_t GetSkillAnimationLength(const AIServerObject& owner, std::string_view name);  ///< ms, 0 for none

void FollowTarget(AIServerObject& owner);         ///< to where it is now
void ReturnToHoverHeight(AIServerObject& owner);  ///< over the ground below it, from where it finds its ways

// Whom it hurts.

/// A forced hit. It can kill, and end the level.
void ApplyArenaHit(HOBJECT sender, HOBJECT victim, float amount, int damageType = 0);
bool IsAliveTarget(const CCharacter* character);
bool IsEligibleTarget(const CCharacter* character);  ///< alive, and no computer player

/// One number for a target: a character's slot, or above 100 a monster's index.
int GetSkillTargetIndex(const CCharacter& target);
CCharacter* FindSkillTarget(const AIServerObject& owner, int index);  ///< null when he is gone

/// Decoys of the arena, in the order in which they came. Null for one that no longer counts.
int GetDecoyCount(const AIServerObject& owner);
CCharacter* FindUsableDecoy(const AIServerObject& owner, int number);
CCharacter* FindFirstDecoy(const AIServerObject& owner);  ///< null also when only a later one counts

// The arena.

/// Whether a weapon of the bear may begin: it stops him, and waits until he has settled. True for all other monsters.
bool PartHostGate(AIServerObject& part);
HOBJECT FindSkillNode(int index, unsigned type);  ///< null for none, which the log names once
SLNode* GetSLNodeObject(int index);               ///< the same among the plain nodes
void PausePhoenixSkills(AIServerObject& owner);   ///< five seconds until the next one

// Script values that a skill needs. The log names a missing one once.

int GetSkillInt(std::string_view name, int missing = 0);
float GetSkillFloat(std::string_view name, float missing = 0);

/// Monsters and matches go on without what is missing; the log says so once.
void ReportSkillFault(std::string_view fault);
