// What a character has in his hands and on his back when he comes into play.

#include "character/death_steps.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "character/respawn_steps.h"
#include "data/item_bute.h"
#include "equipment/weapon.h"
#include "protocol/player_health.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <utility>

namespace {

/// Creates one of the two item weapons of the AI modes and answers how many rounds it may hold beside its magazine.
std::int16_t CreateItemWeapon(CCharacter& character, int index, WeaponPlace& place) {
    // The index picks both the room's weapon and its kind in kItemWeapons, so the two arrays have
    // to keep the same order. What was in the place before is overwritten.
    place = CreateWeapon(GetRoomInfo()->anFuncWeapon[index], character.tCharacterIndex);
    CWeapon* const weapon = GetWeapon(place);
    if (!weapon) return 0;
    character.LoadItemAmmo(*weapon, kItemWeapons[index]);
    return static_cast<std::int16_t>(weapon->GetMaxReserveAmmo());
}

// The first weapon goes into the bomb slot, the second into the first spare place. The client is
// told only if at least one of them can hold a reserve; a weapon that could not be created counts
// as 0.
void GiveItemWeapons(CCharacter& character) {
    GAMEPROTO_SC_MEDICALGUN_AMMO notice;
    notice.m_nMaxReserves[0] = CreateItemWeapon(character, 0, SlotsInUse(character)[kTargetSlotBomb]);
    notice.m_nMaxReserves[1] = CreateItemWeapon(character, 1, character.m_anSpareWeapon[0]);
    character.m_nItemAmmoKind = kCapsuleWeapon;
    if (notice.m_nMaxReserves[0] > 0 || notice.m_nMaxReserves[1] > 0)
        g_pServer->SendToClient(Pack(MSG_SC_MEDICALGUN_AMMO, notice), GetClientOf(&character), Delivery::Guaranteed);
}

}  // namespace

// Both the team and the mode have to match. A slot without a user is never hidden.
bool IsOnHiddenTeam(const CCharacter& character) {
    const int type = GetGameType();
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    return user && user->nTeam == GetRoomInfo()->nHiddenTeam && (type == kGameTypeGhostMatch || IsGhostGameType(type));
}

void TakeInHand(CCharacter& character, int slot, const WeaponSwitch& how) {
    if (CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot)))
        weapon->OnPickedUp(character.tCharacterIndex, {});  // silently: it was his before
    character.SetCurrentWeapon(slot, how);
}

// Replaces whatever is in the slot, even a bomb that is still there. Only the magazine is filled,
// not the reserve.
void RenewBomb(CCharacter& character, std::uint16_t weaponId) {
    WeaponPlace& slot = SlotsInUse(character)[kTargetSlotBomb];
    slot = weaponId != kNoWeapon ? CreateWeapon(weaponId, character.tCharacterIndex) : kNoWeapon;
    if (CWeapon* const bomb = GetWeapon(slot)) FillMagazine(*bomb);
}

void Arm(CCharacter& character, bool wasAlive) {
    auto& slots = SlotsInUse(character);
    // Must come first: the lines below may clear the bomb slot or put a new item weapon into it,
    // and the rounds of the old one would be lost.
    if (wasAlive && IsAIGameType(GetGameType())) KeepItemAmmo(character);
    if (IsCurrentMapFlagSet() && GetGameType() != kGameTypeTutorial) {
        // The weapons lie about on the map: everybody begins with his knife.
        for (int slot = 0; slot < kWeaponSlots; ++slot)
            if (slot != kTargetSlotMelee) slots[slot] = kNoWeapon;
    } else if (!wasAlive) {
        character.GiveLoadoutWeapons();
    }
    // In AI modes the bomb slot belongs to an item weapon, so the user's own bomb is not handed
    // out there.
    if (IsAIGameType(GetGameType()))
        GiveItemWeapons(character);
    else if (const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex))
        RenewBomb(character, user->anWeapon[4]);
    // GiveLoadoutWeapons only declines to create a secondary weapon. This also takes away one that
    // a survivor still carries.
    if (IsOnHiddenTeam(character)) slots[kTargetSlotSecondary] = kNoWeapon;
    character.m_aStock.ResetCounts();
}

// Even without refills the loop has to run, since it also chooses the weapon in hand.
void LoadWeapons(CCharacter& character, bool refills) {
    const bool keepsSlot6 = IsAIGameType(GetGameType()) || IsWaveGameType(GetGameType());
    bool isArmed = false;
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot));
        if (!weapon) continue;
        // The exchange answers false just once, for the first slot that holds a weapon. With the
        // first two slots empty and the next two filled, the third is taken in hand and the fourth
        // is only refilled.
        if (!std::exchange(isArmed, true))
            TakeInHand(character, slot, {.m_bHideOld = true, .m_bResetModes = true, .m_bAtSpawnPoint = true});
        // In these modes the rounds in the bomb slot stay as Arm has left them.
        if (!refills || (keepsSlot6 && slot == kTargetSlotBomb)) continue;
        Refill(character, *weapon);
        if (CWeapon* const part = weapon->GetSecondPart()) Refill(character, *part);
    }
}

// Fills empty slots only, so a weapon that is already there is not replaced. The melee weapon is
// not created here; if there is one, its magazine is filled.
void CCharacter::GiveLoadoutWeapons() {
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    if (!user) return;
    auto& slots = SlotsInUse(*this);
    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary}) {
        if (slots[slot] != kNoWeapon || user->anWeapon[slot] == kNoWeapon) continue;
        if (slot == kTargetSlotSecondary && IsOnHiddenTeam(*this)) continue;
        slots[slot] = CreateWeapon(user->anWeapon[slot], tCharacterIndex);
        if (CWeapon* const weapon = GetWeapon(slots[slot])) Refill(*this, *weapon);
    }
    if (CWeapon* const melee = GetWeapon(slots[kTargetSlotMelee])) FillMagazine(*melee);
}
