/*
 * Puts a card's weapon into the slot kTargetSlotThrowableC4 and brings the former weapon back.
 * Giving selects the slot, creates the weapon, lets the card prepare it and then attaches it to
 * the hand. Taking back empties the slot and the hand first, after which RestoreWeaponSlot looks
 * for a slot that holds something. Throughout, the slot's item, the current and previous slot
 * numbers and m_pWeapon have to agree, so the order of the steps matters.
 */
#include "modes/wave/cards/card_weapon.h"

#include "character/senders.h"
#include "character/weapon_steps.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "shell/log.h"

#include <utility>

namespace {

// The same weapon isn't given twice while he holds it. Another one for the same slot is allowed,
// and this is how a commander changes from flag to flag.
bool MayTakeCardWeapon(const CCharacter& player, std::uint16_t weaponId) {
    if (player.m_bOnRappel || player.m_bImmortal) return false;  // in his last stand he has one weapon
    return player.m_nCurrentWeaponSlot != kTargetSlotThrowableC4 || !player.m_pWeapon ||
           player.m_pWeapon->m_nWeaponId != weaponId;
}

void SelectSlot(CCharacter& player, int slot) {
    player.m_nPrevWeaponSlot = std::exchange(player.m_nCurrentWeaponSlot, slot);
}

void Give(CCharacter& player, std::uint16_t weaponId) {
    SelectSlot(player, kTargetSlotThrowableC4);
    // A number without a record gives kNoWeapon. The slot is then emptied and AttachCardWeapon
    // leaves the hand empty.
    const std::uint16_t handle = GetWeaponBute(weaponId) ? CreateWeapon(weaponId, player.tCharacterIndex) : kNoWeapon;
    player.SetWeaponSlotItem(kTargetSlotThrowableC4, handle);
    // Prepared before it is attached, so that what the others are told of is the finished weapon.
    if (TechCard* const card = FindTechCard(player.m_hObject)) card->PrepareCardWeapon(handle);
    AttachCardWeapon(&player, handle);
    if (auto* const own = dynamic_cast<CPlayerObj*>(&player)) own->SelectChargeRecord(kTargetSlotThrowableC4);
    TellAboutWeapons(player);
}

}  // namespace

void GiveCardWeapon(CCharacter* player, std::uint16_t weaponId) {
    if (player && MayTakeCardWeapon(*player, weaponId)) Give(*player, weaponId);
}

// Notes slot and weapon before Give, which overwrites both. When the card weapon is refused or his
// hand is empty, the two references keep their old values.
void GiveCardWeaponSaving(CCharacter* player, std::uint16_t weaponId, std::uint16_t& savedWeapon, int& savedSlot) {
    if (!player || !MayTakeCardWeapon(*player, weaponId)) return;
    if (const CWeapon* const weapon = player->m_pWeapon) {
        savedSlot = player->m_nCurrentWeaponSlot;
        savedWeapon = weapon->m_nWeaponId;
        // Here he is to return to his melee weapon instead of one that can't fire.
        if (IsWeaponType16(weapon->m_nWeaponId) && !weapon->HasClipAmmoForShot()) {
            savedSlot = kTargetSlotMelee;
            if (const CWeapon* const melee = GetWeapon(player->GetWeaponSlotItem(kTargetSlotMelee)))
                savedWeapon = melee->m_nWeaponId;
        }
    }
    Give(*player, weaponId);
}

bool HoldsCardWeapon(const CCharacter* player) {
    const TechCard* const card = player ? FindTechCard(player->m_hObject) : nullptr;
    return card && player->m_pWeapon && player->m_pWeapon->m_nWeaponId == card->m_wCardWeapon;
}

bool CanFireCardWeapon(const CCharacter* player) {
    // HoldsCardWeapon has already found the card, so the second search needs no test for null.
    return HoldsCardWeapon(player) && player->IsAlive() && FindTechCard(player->m_hObject)->IsActiveUnlocked();
}

// Selects no other slot. PutCardWeaponAway lets RestoreWeaponSlot do that afterwards.
void RemoveCardWeapon(CCharacter* player, std::uint16_t weaponId) {
    if (!player || player->m_nCurrentWeaponSlot != kTargetSlotThrowableC4) return;
    if (!player->m_pWeapon || player->m_pWeapon->m_nWeaponId != weaponId) return;
    player->SetWeaponSlotItem(kTargetSlotThrowableC4, kNoWeapon);
    PutOldWeaponAway(*player, true);
}

void PutCardWeaponAway(CCharacter& player) {
    const TechCard* const card = FindTechCard(player.m_hObject);
    if (!card) return;
    // The saved slot means something only if a weapon was noted with it.
    const int former = card->m_wSavedWeapon != kNoWeapon ? card->m_nSavedWeaponSlot : kTargetSlotPrimary;
    if (HoldsCardWeapon(&player)) {
        RemoveCardWeapon(&player, card->m_wCardWeapon);
        return RestoreWeaponSlot(&player, former);
    }
    if (player.GetWeaponSlotItem(kTargetSlotThrowableC4) == kNoWeapon) return;
    // It waits until he gives back a rope or a mounted weapon.
    player.SetWeaponSlotItem(kTargetSlotThrowableC4, kNoWeapon);
    // Otherwise a change back to the previous weapon would lead to the slot that was just emptied.
    if (player.m_nPrevWeaponSlot == kTargetSlotThrowableC4) player.m_nPrevWeaponSlot = former;
    TellAboutWeapons(player);
}

void RestoreWeaponSlot(CCharacter* player, int slot) {
    if (!player || player->m_bOnRappel) return;
    if (slot == kTargetSlotBomb) slot = kTargetSlotMelee;
    if (player->m_bLentWeapon) slot = kTargetSlotPrimary;  // he can't choose there
    // While the slot is empty the next candidate is tried. From an empty slot with no primary
    // weapon it goes to primary, then to secondary, and stays there if that holds something. Melee
    // comes last and is taken untested.
    for (const int other : {kTargetSlotPrimary, kTargetSlotSecondary, kTargetSlotMelee})
        if (player->GetWeaponSlotItem(slot) == kNoWeapon) slot = other;
    SelectSlot(*player, slot);
    // What he had there, not the other weapon of that slot.
    if (auto* const owner = dynamic_cast<CPlayerObj*>(player)) owner->m_bSlot1Selected = false;
    player->ChangeWeapon(slot);
    TellAboutWeapons(*player);
}

bool AttachCardWeapon(CCharacter* player, std::uint16_t handle) {
    if (!player) return false;
    // The old weapon goes first, so an answer of false leaves him with nothing in hand.
    PutOldWeaponAway(*player, true);
    CWeapon* const weapon = GetWeapon(handle);
    if (!weapon) return false;
    const WeaponBute* const record = weapon->m_pRecord;
    if (record) SendPlaySound(record->ReloadSoundName, player->m_hObject);
    AttachToHand(*player, *weapon);
    // A missing model is logged and no more: the weapon still becomes his and the answer is true.
    if (!player->m_hWeaponModel) {
        PrintLog(PrintLevel::Error, "Error attachment!! + WeaponTypeIndex: %d", handle);
        if (record)
            PrintLog(PrintLevel::Error, "Error attachment!! ++ PlayerName: %s szWeaponName: %s szModelFileName: %s",
                     player->GetName(), record->WeaponName.View(), record->ModelFileName.View());
    }
    player->m_pWeapon = weapon;
    AnnounceWeapon(*player, *weapon);
    return true;
}
