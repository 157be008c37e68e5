// What several states of monsters do alike.
#pragma once

#include "ai/server_object.h"

#include <optional>

/// AIServerObject::m_eTargetingType: 0 first attacker, 1 who has done most damage, 2 most hits.
enum TargetingType : int { kTargetingNobody = 3, kTargetingOfLeader = 4 };

constexpr bool IsObjectTargetType(int targetType) {
    return targetType >= kAITargetBreakable && targetType <= kAITargetDoor;
}

inline bool IsDone(const TimeController* timer) { return timer && timer->m_bDone; }

CCharacter* FindFighter(HOBJECT object);  ///< a player, a bot or a monster; null for none

// Steps that most of them begin or end with.

void BeginActing(AIServerObject& monster);
void RestartThinking(AIServerObject& monster);
bool MayActNow(const AIServerObject& monster);     ///< it lives, and no skill with a movement of its own runs
bool MayAttackNow(const AIServerObject& monster);  ///< no skill forbids it

// Attacks. What they do to a target comes with the keys of the animation.

struct AttackAnimations {
    int usual;
    int third;  ///< of each three attacks
};
extern const AttackAnimations kMovingAttacks, kStandingAttacks;

/// Plays the next one, and answers which.
int PlayAttack(AIServerObject& monster, const AttackAnimations& animations);
/// The wait for the next one begins. The time factor makes it longer in slow motion.
void EndAttack(AIServerObject& monster, int targetType, HOBJECT target, float timeFactor = 1);

// Ways.

/// Where to stand for an attack: beside a thing, not inside it. Nothing when there is no target.
std::optional<LTVector> GetApproachPoint(HOBJECT walker, HOBJECT target, bool isStructure);

/// Where one was when somebody began to watch whether it still moves.
struct StuckWatch {
    bool& isOn;
    LTVector& place;
    TimeController& timer;
};

/// Where it has to go to get at that place. A region is entered through one of its points, drawn once. False while it
/// is on the way to that one.
bool ChooseApproach(AIServerObjectBase& walker, bool hasPath, const StuckWatch& watch, AITargetRecord& target,
                    LTVector& goal);
bool ChooseApproach(AIServerObject& monster, AITargetRecord& target, LTVector& goal);
/// Follows a path to the goal of a chase; false when there is none.
bool StartChase(AIServerObject& monster, const LTVector& goal);
