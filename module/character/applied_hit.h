// One hit while a character takes it. Only for the sources that apply damage.
#pragma once

#include "character/character.h"

/// A hit can end a round and remove whoever is part of it: the attacker is looked up at each use.
struct AppliedHit {
    CCharacter& m_Victim;
    HOBJECT m_hAttacker;
    DamageStruct& m_Hit;
    const WeaponBute* m_pWeapon;  ///< null without one
    std::int32_t m_nDamage = 0;
    int m_nArmorLevel = 3;  ///< of the armour that took part, 3 for none
    bool m_bThrowingAxe = false;

    CCharacter* FindAttacker() const;  ///< null for who is no character of a player slot
};

/// Sets the damage to what modes, zones, teams, items and armour leave of it. False when it takes no health.
bool ReduceDamage(AppliedHit& applied);
