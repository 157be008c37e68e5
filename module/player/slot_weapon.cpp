#include "player/slot_weapon.h"

#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"

#include <algorithm>

namespace {

/// In matches against monsters an item lets the weapons of all bags wait with their ammunition.
bool KeepsBags(CPlayerObj& player) {
    constexpr int kKeepsBags = 64;  // use kind
    return IsAIGameType(GetGameType()) && player.FindInventoryEntry(kKeepsBags);
}

}  // namespace

CWeapon* GetOwnWeapon(const CPlayerObj& player, std::uint16_t handle) {
    return GetWeaponHolderSlot(handle) == player.tCharacterIndex ? GetHeldWeapon(handle) : nullptr;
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

void PutIntoSlot(CPlayerObj& player, int slot, std::uint16_t handle) {
    player.SetWeaponSlotItem(slot, handle);
    if (BagSlot* const place = player.GetWornBagSlot(slot)) place->m_nWeapon = handle;
}

void ReplaceInSlot(CPlayerObj& player, int slot, const CWeapon& weapon) {
    const std::uint16_t old = player.GetWeaponSlotItem(slot);
    PutIntoSlot(player, slot, weapon.m_nHandle);  // first: what the player has isn't released with the old one
    const bool isLinked = std::ranges::find(weapon.m_LinkedHandles, old) != weapon.m_LinkedHandles.end();
    if (old != weapon.m_nHandle && !isLinked && GetOwnWeapon(player, old)) ReleaseWeaponWithLinked(old);
}

void ReplaceInHand(CPlayerObj& player, int slot, const CWeapon& weapon) {
    if (KeepsBags(player))
        player.SetWeaponSlotItem(slot, weapon.m_nHandle);
    else
        ReplaceInSlot(player, slot, weapon);
}
