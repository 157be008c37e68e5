// A user comes back into a match that goes on from another server, as he was there.

#include "character/respawn_steps.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "equipment/armor.h"
#include "equipment/weapon.h"
#include "protocol/player.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// Uses up all that is known of the user, and answers the newest record. Null when nothing is known.
ResumeRecord* TakeRecord(const CCharacter& character) {
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    ResumeRecord* newest = nullptr;
    if (!user) return newest;
    // The last match in the array counts as the newest. With matches at 1, 4 and 6 all three are
    // used up and 6 is answered. The pointer leads into the room's own table, so the caller can
    // still read and change the record after bInUse is cleared.
    for (ResumeRecord& record : GetRoomExtInfo()->tSlot) {
        if (!record.bInUse || record.nUserNumber != user->nUserNumber) continue;
        record.bInUse = false;
        newest = &record;
    }
    return newest;
}

void RefillArmor(const CCharacter& character) {
    for (const std::uint8_t index :
         {character.m_anArmorIndex[0], character.m_anArmorIndex[1], character.m_nExtraArmorIndex})
        if (CArmor* const armor = GetArmor(index)) armor->Refill();
}

// Never replaces a weapon that is already in the place, and leaves the place alone when the record
// knows none.
void RestoreWeapon(CCharacter& character, WeaponPlace& place, const ResumedWeapon& known) {
    if (place != kNoWeapon || known.nId == kNoWeapon) return;
    place = CreateWeapon(known.nId, character.tCharacterIndex, known.bOption);
    CWeapon* const weapon = GetWeapon(place);
    if (!weapon) return;
    // Has to run before the two lines below, which put the recorded counts in place of the full
    // ones.
    Refill(character, *weapon);  // his items may add rounds
    weapon->SetClipAmmo(known.nClip);
    weapon->SetReserveAmmo(known.nReserve);
}

// An id without a record is not plain, so RestoreMelee may treat it as special.
bool IsPlainKnife(int weaponId) {
    const WeaponBute* const record = GetWeaponBute(weaponId);
    return record && record->WeaponClass == kWeaponClassKnife && IsOneOf(record->SubType, 0, kSpareKnife);
}

// The weapon that is there gets a full magazine and the recorded option in any case. It is
// replaced only if the record names a special one while the options table exists; an empty place
// takes any recorded weapon, which is then loaded by a second call.
void RestoreMelee(CCharacter& character, WeaponPlace& place, const ResumedWeapon& known) {
    const auto load = [&] {
        CWeapon* const weapon = GetWeapon(place);
        if (!weapon) return;
        FillMagazine(*weapon);
        weapon->m_bItemOption = known.bOption;
    };
    load();
    const bool isSpecial = g_pServer->GetHostTable(kOptionsTable) && !IsPlainKnife(known.nId);
    if (known.nId == kNoWeapon || (place != kNoWeapon && !isSpecial)) return;
    place = CreateWeapon(known.nId, character.tCharacterIndex);
    load();
}

void RestoreWeapons(CCharacter& character, const ResumeRecord& record) {
    auto& slots = SlotsInUse(character);
    RestoreWeapon(character, slots[kTargetSlotPrimary], record.tWeapon[kTargetSlotPrimary]);
    if (IsOnHiddenTeam(character))
        slots[kTargetSlotSecondary] = kNoWeapon;
    else
        RestoreWeapon(character, slots[kTargetSlotSecondary], record.tWeapon[kTargetSlotSecondary]);
    RestoreMelee(character, slots[kTargetSlotMelee], record.tWeapon[kTargetSlotMelee]);
    for (const int slot : {kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3}) {
        const ResumedWeapon& known = record.tWeapon[slot];
        // A grenade that was used up, with 0 in the magazine and 0 in reserve, is not created
        // again. One round in either is enough.
        if (known.nClip > 0 || known.nReserve > 0) RestoreWeapon(character, slots[slot], known);
    }
    // Unlike the slots above, this one follows the record even when it is filled: without a
    // recorded bomb it ends up empty.
    RenewBomb(character, record.tWeapon[kTargetSlotBomb].nId);
}

/// The slot that was in hand, or else the first with something better than a pistol. -1 for none.
int ChooseSlot(const CCharacter& character, int known) {
    // The recorded slot is good enough whatever it holds, even a pistol. It is passed over only
    // when no weapon could be restored there.
    if (GetWeapon(character.GetWeaponSlotItem(known))) return known;
    for (int slot = kTargetSlotPrimary; slot <= kTargetSlotBomb; ++slot) {
        const CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot));
        // A pistol is skipped even when nothing else is left; the answer is then -1.
        if (weapon && weapon->m_pRecord && weapon->m_pRecord->WeaponClass != kWeaponClassPistol) return slot;
    }
    return -1;
}

}  // namespace

// Answers false before anything about the character has changed. Success uses the record up, so
// the same record cannot serve twice. Unlike Respawn, it counts no life and starts no protection
// time.
bool CCharacter::ResumedRespawn(bool nano) {
    ResumeRecord* const record = TakeRecord(*this);
    if (!record) return false;

    m_bNano = nano;
    if (nano) SendNanoGhostIndex({}, 0);
    m_nHealth = record->nHealth;
    // A recorded 6000 becomes 100, while 40 stays 40.
    if (!nano && IsTransformationGameType(GetGameType()))  // he may have been a mutant
        m_nHealth = std::min(m_nHealth, kHumanHealth);
    StartLife(*this);
    RefillArmor(*this);
    PlaceAt(*this, record->position, record->rotation);

    RestoreWeapons(*this, *record);
    if (IsGhostGameType(GetGameType())) SendFuryGhostIndex(m_bFuryGhost, true);
    m_pWeapon = nullptr;
    // With -1 he comes back with nothing in hand and m_pWeapon stays null.
    if (const int slot = ChooseSlot(*this, record->nWeaponSlot); slot != -1) {
        // The record is brought in line with the slot really taken, which differs when the
        // recorded one was empty.
        record->nWeaponSlot = static_cast<std::uint8_t>(slot);
        TakeInHand(*this, slot, {.m_bHideOld = true, .m_bResetModes = true});
    }
    SendToClient(
        Pack(MSG_SC_PLAYERRESPAWN,
             GAMEPROTO_SC_PLAYERRESPAWN{.m_bResumed = true, .m_nPlayer = tCharacterIndex, .m_hPlayer = m_hObject}),
        {});
    return true;
}
