// The weapon that a player holds while a monster's skill has him in its power. Afterwards he gets his own one back,
// with its ammunition and a magazine for the time that he has lost.

#include "character/weapon_steps.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "player/slot_weapon.h"
#include "player/swap_steps.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

void ReleaseSpecialWeapon(CPlayerObj& player) {
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->ReleaseOwnedBy(player.tCharacterIndex, &player);
}

void Save(CPlayerObj& player, const CWeapon& weapon) {
    SavedWeapon& saved = player.m_SavedWeapon;
    saved.m_nWeaponId = weapon.m_nWeaponId;
    // A weapon without a record is treated as melee, so LoadSavedAmmo fills it and uses no saved
    // counts.
    saved.m_nTargetSlot = weapon.m_pRecord ? weapon.m_pRecord->TargetSlot : int{kTargetSlotMelee};
    saved.m_nClip = weapon.m_nClip;
    saved.m_nMaxReserve = weapon.GetMaxReserveAmmo();
    saved.m_nReserve = weapon.m_nReserve;
}

/// A bomb that is about to go off stays the player's. What he gets back then is the first weapon of his bag.
void SaveFromBag(CPlayerObj& player) {
    const WeaponBag* const bag = GetWornBag(player);
    if (!bag) return;
    // The counts come from the primary weapon that he has, but the id and slot below come from the
    // bag. Without a primary in the bag the melee weapon takes its place.
    if (const CWeapon* const primary = GetWeapon(player.GetWeaponSlotItem(kTargetSlotPrimary))) Save(player, *primary);
    const int slot = bag->anWeapon[kTargetSlotPrimary] != kNoWeapon ? kTargetSlotPrimary : kTargetSlotMelee;
    player.m_SavedWeapon.m_nWeaponId = bag->anWeapon[slot];
    player.m_SavedWeapon.m_nTargetSlot = slot;
}

void SaveWeaponInHand(CPlayerObj& player) {
    // If a second mode weapon follows the first, the one in hand isn't his own, and the saved one
    // has to survive.
    if (!player.m_pWeapon || player.m_pWeapon->m_nHandle == player.m_SavedWeapon.m_nModeWeapon) return;
    if (!player.HasSpecialWeapon()) return Save(player, *player.m_pWeapon);
    ReleaseSpecialWeapon(player);
    SaveFromBag(player);
}

void LoadSavedAmmo(CPlayerObj& player, CWeapon& weapon) {
    const SavedWeapon& saved = player.m_SavedWeapon;
    const auto setReserve = [&](int rounds) {
        weapon.SetReserveAmmo(std::clamp(rounds, 0, weapon.GetMaxReserveAmmo()));
    };
    switch (saved.m_nTargetSlot) {
        case kTargetSlotMelee:
            weapon.FillClip();
            setReserve(weapon.m_nReserve + weapon.GetMaxClip());
            break;
        case kTargetSlotPrimary:
            weapon.SetClipAmmo(saved.m_nClip);
            // Saved with 12 in the magazine and 80 in reserve, a magazine of 30 and a maximum of
            // 90: 12 return to the magazine, and 80 + 30 is cut to 90.
            setReserve(std::min(saved.m_nReserve + weapon.GetMaxClip(), saved.m_nMaxReserve));
            break;
        case kTargetSlotBomb:
            if (IsItemWeapon(player.m_nItemAmmoKind)) player.LoadItemAmmo(weapon, player.m_nItemAmmoKind);
            // With an empty magazine one round moves over from the reserve: 3 become 2. From 0 it
            // would be -1, which setReserve clamps to 0.
            setReserve(saved.m_nClip > 0 ? saved.m_nReserve : saved.m_nReserve - 1);  // one is in the magazine
            break;
        default: weapon.SetClipAmmo(saved.m_nClip); setReserve(saved.m_nReserve);
    }
}

}  // namespace

bool CPlayerObj::ChangeToModeWeaponA(std::uint16_t weaponId) {
    const WeaponBute* const inHand = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (m_SpecialWeapon.m_nWeaponId != 0 || (inHand && inHand->SpecialWeaponType != 0)) ReleaseSpecialWeapon(*this);
    const WeaponBute* const record = GetWeaponBute(weaponId);
    if (!record || record->TargetSlot < 0 || record->TargetSlot >= kWeaponSlots) return false;
    // Made early: a failure returns before his weapon is saved and his slot is left.
    const std::uint16_t handle = CreateSwapWeapon(*this, weaponId);
    CWeapon* const weapon = GetWeapon(handle);
    if (!weapon) return false;

    LeaveGunAndRope(*this);
    // Needs the old m_nModeWeapon to recognise a mode weapon in hand, and LeaveSlot needs it to
    // leave the right slot, so the new handle is stored only after both.
    SaveWeaponInHand(*this);
    LeaveSlot(*this, m_SavedWeapon.m_nModeWeapon);
    KeepOwnWeapon(*this, record->TargetSlot);
    m_SavedWeapon.m_nModeWeapon = handle;
    m_bModeWeapon = true;
    m_nCurrentWeaponSlot = record->TargetSlot;
    weapon->FillUp();
    SwitchTo(*this, record->TargetSlot, handle, {.m_bIntoBag = true});
    return true;
}

bool CPlayerObj::ChangeToModeWeaponB() {
    LeaveGunAndRope(*this);
    m_bModeWeapon = false;
    // The mode weapon leaves first, since the lookup below may concern the same slot.
    LeaveSlot(*this, m_SavedWeapon.m_nModeWeapon);
    const WeaponBute* const record = GetWeaponBute(m_SavedWeapon.m_nWeaponId);
    const int slot = record ? record->TargetSlot : -1;
    const CWeapon* const own = GetWeapon(GetWeaponSlotItem(slot));
    // His own weapon is used again if it still lies in its slot; otherwise one with the same id is
    // created.
    const bool isThere = own && own->m_nWeaponId == m_SavedWeapon.m_nWeaponId;
    const std::uint16_t handle =
        isThere ? own->m_nHandle : CreateWeapon(static_cast<std::uint16_t>(m_SavedWeapon.m_nWeaponId), tCharacterIndex);
    CWeapon* const weapon = GetWeapon(handle);
    if (!weapon || !record) {
        SwitchToOther(*this, kNoWeapon, {}, "[ChangeToModeWeaponB][NULL]Slot = %d, weaponindex = %d, weaponnum = %d");
        return false;
    }
    if (!isThere) {
        EmptySlot(*this, slot);
        Refill(*this, *weapon);
    }
    // Has to follow the refill of a new weapon, so that the saved counts have the last word.
    LoadSavedAmmo(*this, *weapon);
    m_nCurrentWeaponSlot = slot;
    SwitchTo(*this, slot, handle, {.m_bIntoBag = !isThere});
    return true;
}
