// One hit while a character takes it. For the sources that apply damage, and for modes that replace a step of it.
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

    CCharacter* FindAttacker() const { return m_Victim.FindAttacker(m_hAttacker); }
};

/// Sets the damage to what modes, zones, teams, items and armour leave of it. False when it takes no health.
bool ReduceDamage(AppliedHit& applied);

bool IsThrowingAxe(const DamageStruct& hit, const WeaponBute* weapon);  ///< in the room of the axes
void PlayHitSound(const AppliedHit& applied);                           ///< of a shot or a blow, before it takes health

// What a mutant's hit can do to a soldier. Bodies: damage_application.cpp

void SpendShield(CCharacter& victim, const CCharacter& mutant);
/// A table's damage takes the place of the hit's. If that was fatal already, the boss stays dead.
void HurtHumanBoss(AppliedHit& applied, CCharacter& mutant);
void Infect(CCharacter& victim, CCharacter& mutant);
