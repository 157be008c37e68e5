// What monsters throw: it flies in an arc to where its target stood, and hurts all around.
#pragma once

#include "ai/scripted/projectile.h"
#include "character/damage_types.h"

class AIServerObjectEx;
class AIWeaponEx;

/// From the monster's hand at its target, with the owner's handle filled in. Null when it can't be made.
///
///     Throw(*this, "ThrowableC4", {.angle = m_fThrowAngle, .speed = m_fThrowSpeed, .damage = m_fDamage, .radius =
///     300});
BaseClass* Throw(AIServerObjectEx& monster, const char* className, ProjectileLaunch launch);
BaseClass* ThrowFrom(const AIServerObjectEx& monster, const char* className, const LTVector& from,
                     const ProjectileLaunch& launch);  ///< at `launch.target`
LTVector GetThrowingHand(AIServerObjectEx& monster);
/// As hard as that attack, and with "Proj_Angle" and "Proj_Speed" of the weapon's scripts.
ProjectileLaunch GetThrow(const AIWeaponEx& weapon, int attack);

/// Whoever throws it, the hit is its own. Kinds set `m_nObjectKind`, by which clients know them.
class ThrownProjectile : public Wind_Projectile {
public:
    void DamageTarget(HOBJECT object) override;

    int m_eDamageType = kDamageMonsterSkill;
};
