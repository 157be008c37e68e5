// A hit on a monster, as the steps of its course hand it on.
#pragma once

#include "ai/server_object.h"
#include "character/damage.h"
#include "character/find_character.h"

struct WeaponBute;

inline constexpr int kKnockFlight = 1;  ///< AIServerObject::m_eKnockState: it has been thrown back
/// One hit on its way. It can end a round and remove whoever is part of it: the attacker is looked up at each use.
struct MonsterHit {
    AIServerObject& monster;
    HOBJECT attacker;
    DamageStruct& record;
    const WeaponBute* weapon = nullptr;
    int amount = 0;
    int taken = 0;  ///< what of it the health could give

    CCharacter* FindAttacker() const { return FindCharacterById(attacker); }
    int Type() const { return record.m_eDamageType; }
};

/// Its health is gone. False when a skill carries out the death: server_object_death.cpp
bool Die(MonsterHit& hit);
