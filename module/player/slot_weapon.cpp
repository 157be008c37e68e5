#include "player/slot_weapon.h"

#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"

#include <algorithm>
#include <utility>

bool KeepsBags(CPlayerObj& player) {
    constexpr int kKeepsBags = 64;  // use kind
    return IsAIGameType(GetGameType()) && player.FindInventoryEntry(kKeepsBags);
}

void FillAsListed(CWeapon& weapon) {
    const WeaponBute* const record = weapon.m_pRecord;
    if (!record) return;
    weapon.m_nClip = static_cast<std::int16_t>(record->AmmoPerMagazine);
    weapon.m_nReserve = static_cast<std::int16_t>(record->MaxAmmo);
    weapon.ClampAmmo();
}

std::uint16_t CreateFilled(const CPlayerObj& player, int weaponId) {
    const std::uint16_t handle = CreateWeapon(static_cast<std::uint16_t>(weaponId), player.tCharacterIndex);
    if (CWeapon* const weapon = GetWeapon(handle)) FillAsListed(*weapon);
    return handle;
}

std::uint16_t EmptySlot(CPlayerObj& player, int slot) {
    if (slot == kTargetSlotPrimary) player.ReturnSpecialWeapon();
    const std::uint16_t weapon = player.GetWeaponSlotItem(slot);
    player.SetWeaponSlotItem(slot, kNoWeapon);
    if (slot != kTargetSlotSecondary) return weapon;
    const std::uint16_t hidden = std::exchange(player.m_nBagWeapon, kNoWeapon);
    return weapon == player.m_nCharacterWeapon ? hidden : weapon;
}

void PutIntoSlot(CPlayerObj& player, int slot, std::uint16_t handle) {
    const std::uint16_t old = player.GetWeaponSlotItem(slot);
    player.SetWeaponSlotItem(slot, handle);
    BagSlot* const place = player.GetWornBagSlot(slot);
    if (place && (place->m_nWeapon == old || !GetOwnWeapon(player, place->m_nWeapon))) place->m_nWeapon = handle;
    const CWeapon* const own = GetOwnWeapon(player, player.m_nCharacterWeapon);
    if (slot != kTargetSlotSecondary || !own || IsPartOf(handle, *own)) return;
    player.m_nBagWeapon = handle;
    player.m_bShowBagWeapon = true;
    player.m_bSlot1Selected = false;
}

void ReplaceInSlot(CPlayerObj& player, int slot, const CWeapon& weapon) {
    const std::uint16_t old = player.GetWeaponSlotItem(slot);
    SeparateStandIn(weapon.m_nHandle);
    PutIntoSlot(player, slot, weapon.m_nHandle);
    if (!IsPartOf(old, weapon)) ReleaseOwnWeapon(player, old);
}

void ReplaceInHand(CPlayerObj& player, int slot, const CWeapon& weapon) {
    const BagSlot* const place = player.GetWornBagSlot(slot);
    if (!KeepsBags(player) || !place || place->m_nWeapon != player.GetWeaponSlotItem(slot))
        return ReplaceInSlot(player, slot, weapon);
    SeparateStandIn(weapon.m_nHandle);
    player.SetWeaponSlotItem(slot, weapon.m_nHandle);
}
