/*
 * Starts a player's two skill timers, keeps the ids of weapons he picked up without repeats, and
 * checks bag and slot numbers before handing out a place in the bag cache.
 */
#include "player/player_obj.h"

#include "shell/class_registration.h"

#include <algorithm>

REGISTER_CLASS(CPlayerObj);

CPlayerObj::CPlayerObj() {
    m_SkillMoveTimer.Start(100);
    m_NanoSkillTimer.Start(100);
}

CPlayerObj::~CPlayerObj() = default;

void CPlayerObj::RememberPickedWeaponId(std::uint16_t weaponId) {
    // OnDeath empties the list.
    if (!HasPickedWeaponId(weaponId)) m_PickedWeaponIds.push_back(weaponId);
}

bool CPlayerObj::HasPickedWeaponId(std::uint16_t weaponId) const {
    return std::find(m_PickedWeaponIds.begin(), m_PickedWeaponIds.end(), weaponId) != m_PickedWeaponIds.end();
}

BagSlot* CPlayerObj::GetBagSlot(int bag, int slot) {
    if (bag < 0 || bag >= kBagCount || slot < 0 || slot >= kWeaponSlots) return nullptr;
    return &m_BagCache[bag][slot];
}
