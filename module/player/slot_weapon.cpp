/*
 * Moves weapons into and out of a player's slots and keeps three places in step: the slot itself,
 * the matching place in the bag he wears, and m_nBagWeapon, which remembers a secondary weapon
 * hidden by the one of his character. EmptySlot clears the bag's place and ends in LeaveToBag,
 * which leaves the bag alone. ReplaceInHand either goes through PutIntoSlot or changes the slot
 * only. Where the bag's place is compared with the slot, this happens before the slot is
 * overwritten.
 */
#include "player/slot_weapon.h"

#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "world/rappel_area.h"

bool KeepsBags(CPlayerObj& player) { return IsAIGameType(GetGameType()) && player.FindInventoryEntry(kUseKeepBags); }

void FillAsListed(CWeapon& weapon) {
    const WeaponBute* const record = weapon.m_pRecord;
    if (!record) return;
    weapon.m_nClip = static_cast<std::int16_t>(record->AmmoPerMagazine);
    weapon.m_nReserve = static_cast<std::int16_t>(record->MaxAmmo);
    weapon.FinishReload();  // cancelling it would bring the old counts back
    weapon.ClampAmmo();
}

std::uint16_t CreateFilled(const CPlayerObj& player, int weaponId) {
    const std::uint16_t handle = CreateWeapon(static_cast<std::uint16_t>(weaponId), player.tCharacterIndex);
    if (CWeapon* const weapon = GetWeapon(handle)) FillAsListed(*weapon);
    return handle;
}

void LeaveGunAndRope(CCharacter& character) {
    LetRopeGo(character);
    character.ReturnSpecialWeapon();
}

bool EmptySlot(CPlayerObj& player, int slot) {
    if (slot == kTargetSlotPrimary) player.ReturnSpecialWeapon();
    std::uint16_t weapon = player.GetWeaponSlotItem(slot);
    // With the character's weapon 7 in the slot and 12 remembered for the bag, 12 is the one to
    // empty. If none is remembered, this gives kNoWeapon and the slot is left untouched.
    if (slot == kTargetSlotSecondary && weapon == player.m_nCharacterWeapon) weapon = player.m_nBagWeapon;
    if (weapon == kNoWeapon) return false;
    if (BagSlot* const place = player.GetWornBagSlot(slot); place && place->m_nWeapon == weapon)
        place->m_nWeapon = kNoWeapon;
    LeaveToBag(player, slot);
    return true;
}

void LeaveToBag(CPlayerObj& player, int slot) {
    if (slot == kTargetSlotPrimary) player.ReturnSpecialWeapon();
    if (slot == kTargetSlotSecondary) player.m_nBagWeapon = kNoWeapon;
    player.SetWeaponSlotItem(slot, kNoWeapon);
}

void PutIntoSlot(CPlayerObj& player, int slot, std::uint16_t handle) {
    BagSlot* const place = player.GetWornBagSlot(slot);
    // The bag takes the new handle only if its place held the same weapon as the slot, or one that
    // is not the player's own. Another weapon of his that waits there is kept. The slot must still
    // hold the old handle here.
    if (place && (place->m_nWeapon == player.GetWeaponSlotItem(slot) || !GetOwnWeapon(player, place->m_nWeapon)))
        place->m_nWeapon = handle;
    player.SetWeaponSlotItem(slot, handle);
    const CWeapon* const own = GetOwnWeapon(player, player.m_nCharacterWeapon);
    if (slot != kTargetSlotSecondary || !own || IsPartOf(handle, *own)) return;
    player.m_nBagWeapon = handle;
    player.m_bShowBagWeapon = true;
    player.m_bSlot1Selected = false;
}

void ReplaceInHand(CPlayerObj& player, int slot, const CWeapon& weapon) {
    const BagSlot* const place = player.GetWornBagSlot(slot);
    // Only when bags are kept and the worn bag holds the very weapon of the slot is the bag left
    // as it is; otherwise PutIntoSlot decides about its place.
    if (!KeepsBags(player) || !place || place->m_nWeapon != player.GetWeaponSlotItem(slot))
        return PutIntoSlot(player, slot, weapon.m_nHandle);
    player.SetWeaponSlotItem(slot, weapon.m_nHandle);
}
