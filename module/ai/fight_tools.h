// What the source files of a monster's fights share.
#pragma once

#include "ai/server_object.h"

#include <optional>

struct AIWeaponRow;

/// Number of its model's animation for that kind; -1 for none.
int FindAIAnimation(const AIServerObject& monster, int kind);
/// That animation, unless it plays already. The clients hear its kind.
void PlayForClients(AIServerObject& monster, int animation, int kind);
std::uint16_t GetWeaponIdInHand(const AIServerObject& monster);  ///< kNoWeapon for none
LTVector GetForward(const AIServerObject& monster);
void RestartOwnTimer(TimeController* timer, int milliseconds);  ///< nothing for a null one
int ToWholeDamage(double amount);  ///< cut toward zero; what is too much stays the most there is

void TakeWeaponValues(AIStatRecord& data, const AIWeaponRow& weapon);

/// Where a blow hits. 0: as far as the weapon reaches, and all around.
struct BlowArea {
    float reach = 0;  ///< cm
    float angle = 0;  ///< to each side of where the monster looks, in radians
};
/// Hits whoever is there. False when it can't attack at all.
bool StrikeTarget(AIServerObject& monster, const AITargetRecord& target, const DamageStruct& blow,
                  const BlowArea& area = {});

/// Breaks off the skill in use, and tells the clients.
void BreakOffSkill(AIServerObject& monster);
void EndSkills(AIServerObject& monster);  ///< that one first, then all others that run

/// A round kick throws it back. A higher `step` tells light and heavy monsters further apart.
void ThrowBack(AIServerObject& monster, HOBJECT attacker, float step);
void HealVVIPBuff(CCharacter& character);

/// Why a monster dies that nobody has hit. However tough it is, it dies.
enum KillCause : int {
    kKilledByLevel = 1,  ///< it stands where nobody can stand, its time is over, or it ends itself
    kKilledAsStuck = 2,
    kKilledWithAll = 3,
};

/// What stunning weapons do: the more damage, the slower it is, until it stands. Answers for how long, in ms.
int AddHitSlow(int damage, float stunTime, int& percent, float& factor);
/// By how much, and how long, the weapon of this hit slows whoever stands there. Nothing for most weapons.
struct HitSlow {
    float seconds = 0, factor = 1;
};
std::optional<HitSlow> GetHitSlow(const DamageStruct& hit, const LTVector& position, float scale = 1,
                                  float slowest = -1);

/// Tells whoever killed it. That it was a monster stands in the notice. With a rank it counts for missions by rank.
void TellKiller(const CCharacter& monster, const CCharacter& killer, const DeathBlow& blow, bool hasRank = false);

/// Enough to kill it.
float GetFatalDamage(int health);
/// A hit that is to kill the monster: neither tables nor scripts weaken it. False when it could not be sent.
bool SendFatalHit(AIServerObject& monster, HOBJECT attacker, const DamageStruct& hit, int cause = kKilledByLevel);
