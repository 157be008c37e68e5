#include "bots/squads/squad_match.h"

#include "data/weapon_bute.h"
#include "equipment/weapon.h"

CWeapon* FindDroppedC4() {
    for (int handle = 0; handle < GetWeaponTableSize(); ++handle) {
        CWeapon* const weapon = GetWeapon(static_cast<std::uint16_t>(handle));
        if (weapon && weapon->m_bDropped && weapon->m_pRecord && weapon->m_pRecord->TargetSlot == kTargetSlotBomb)
            return weapon;
    }
    return nullptr;
}

void CountSquadGrenade() {}
