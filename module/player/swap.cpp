// Weapons that replace a player's own for a while: what all of them have in common, and the two that the AI modes give.

#include "character/weapon_steps.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/aimode/held_items.h"
#include "player/slot_weapon.h"
#include "player/swap_steps.h"
#include "protocol/match_course.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {

// Lays a temporary weapon over a player's own and takes it away again. A start creates the new
// weapon, ends an earlier swap of the same kind with LeaveSlot, lets KeepOwnWeapon note the
// player's own in m_anRealWeapon and then calls SwitchTo; the note must come before SwitchTo
// overwrites the slot. EndSwap goes the other way: LeaveSlot restores what was covered and
// releases the swapped weapon, and then something else comes into the hand. The four swap handles
// on the player tell a swapped weapon from an own one, so they have to be kept in step with the
// slots.
constexpr SwapSteps kLevelWeaponSteps{.m_bIntoBag = true, .m_bRefill = true};

/// In play, or null. Where two are in one slot, the first one counts.
std::array<const CWeapon*, 4> GetSwappedWeapons(const CPlayerObj& player) {
    return {player.m_SavedWeapon.m_nModeWeapon.FindWeapon(), player.m_nSpecialWeapon.FindWeapon(),
            player.m_nBossSkillWeapon.FindWeapon(), player.m_LevelWeapon.m_nWeapon.FindWeapon()};
}

bool IsSwapped(const CPlayerObj& player, std::uint16_t weapon) {
    return std::ranges::any_of(GetSwappedWeapons(player),
                               [=](const CWeapon* swapped) { return swapped && IsPartOf(weapon, *swapped); });
}

/// A lent weapon lies over the other primary ones, a rope over the melee weapon.
WeaponPlace& GetPlace(CPlayerObj& player, int slot) {
    // While a slot is covered, it holds the lent weapon or the rope itself. What belongs there
    // waits in m_nStowedWeapon, and a write to the slot would overwrite the cover instead.
    const bool isCovered =
        (player.m_bLentWeapon && slot == kTargetSlotPrimary) || (player.m_bOnRappel && slot == kTargetSlotMelee);
    return isCovered ? player.m_nStowedWeapon : SlotsInUse(player)[slot];
}

int GetSwapSlot(const CPlayerObj& player, const CWeapon& weapon) {
    const std::uint16_t handle = weapon.m_nHandle;
    // These two go into the primary slot whatever their record says; the special weapon and the
    // mode's go by their TargetSlot.
    if (handle == player.m_nBossSkillWeapon || handle == player.m_LevelWeapon.m_nWeapon) return kTargetSlotPrimary;
    return weapon.m_pRecord->TargetSlot;
}

std::uint16_t RenewFromBag(CPlayerObj& player, int slot) {
    const WeaponBag* const bag = GetWornBag(player);
    // A bag may have fewer places than there are slots, so the index is checked before any of its
    // arrays is read.
    if (!bag || slot >= static_cast<int>(bag->anWeapon.size())) return kNoWeapon;
    const std::uint16_t handle = CreateWeapon(bag->anWeapon[slot], player.tCharacterIndex, bag->abWeaponFlag[slot]);
    if (CWeapon* const weapon = GetWeapon(handle)) Refill(player, *weapon);
    return handle;
}

/// What was there before: the weapon of another swap that is still in play, or the player's own.
void PutFormerWeaponBack(CPlayerObj& player, int slot, std::string_view logText) {
    WeaponPlace& place = GetPlaceBelow(player, slot);
    // LeaveSlot has cleared the handle of the ending swap by now. Otherwise this search would find
    // that weapon and put it straight back.
    for (const CWeapon* const other : GetSwappedWeapons(player))
        if (other && GetSwapSlot(player, *other) == slot) {
            place = other->m_nHandle;
            return;
        }
    // A place can be set and still compare equal to kNoWeapon, when its weapon is gone. So this is
    // read before the memory is cleared: a remembered weapon that no longer exists is made anew
    // from the bag, while a slot that had none stays empty.
    const bool hadOne = player.m_anRealWeapon[slot].IsSet();
    place = player.m_anRealWeapon[slot];
    player.m_anRealWeapon[slot] = kNoWeapon;
    if (!hadOne || place != kNoWeapon) return;
    if (!logText.empty()) PrintLog(PrintLevel::Information, logText);
    place = RenewFromBag(player, slot);
}

/// A throwing weapon without ammunition isn't worth going back to.
bool IsUseful(const CWeapon* weapon, int slot) {
    // With 0 rounds in clip and reserve and 1 per shot, a grenade fails the test. A gun passes
    // even when it is empty.
    return weapon && (!IsThrowableSlot(slot) || weapon->m_nClip + weapon->m_nReserve >= weapon->GetAmmoPerShot());
}

}  // namespace

WeaponPlace& GetPlaceBelow(CPlayerObj& player, int slot) {
    return GetPlaceBehindDefenceItem(player, GetPlace(player, slot));
}

// ---- What all swaps have in common

void ForgetSwapsWithoutSlot(CPlayerObj& player) {
    for (WeaponPlace* const weapon : {&player.m_SavedWeapon.m_nModeWeapon, &player.m_nSpecialWeapon,
                                      &player.m_nBossSkillWeapon, &player.m_LevelWeapon.m_nWeapon}) {
        // A handle that is in none of the slots in use no longer covers anything, so it is
        // forgotten before ReturnOwnWeapons sorts out the slots.
        if (std::ranges::find(SlotsInUse(player), std::uint16_t{*weapon}) == SlotsInUse(player).end())
            *weapon = kNoWeapon;
    }
    if (player.m_SavedWeapon.m_nModeWeapon == kNoWeapon) player.m_bModeWeapon = false;
    ReturnOwnWeapons(player);
}

std::uint16_t CreateSwapWeapon(CPlayerObj& player, int weaponId) {
    // Leftover memories of own weapons are settled first, so that KeepOwnWeapon starts from slots
    // that are in order.
    ReturnOwnWeapons(player);
    return CreateWeapon(static_cast<std::uint16_t>(weaponId), player.tCharacterIndex);
}

void KeepOwnWeapon(CPlayerObj& player, int slot) {
    const WeaponPlace& place = GetPlace(player, slot);
    // A second swap must not be taken for the player's own weapon. If own weapon 12 is covered by
    // level weapon 40, the next swap finds 40 in the place, sees that it is swapped, and 12 stays
    // remembered.
    if (!IsSwapped(player, place)) player.m_anRealWeapon[slot] = place;
}

void ReturnOwnWeapons(CPlayerObj& player) {
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        WeaponPlace& place = GetPlaceBelow(player, slot);
        // A slot that is still swapped keeps its memory for later. In the others the remembered
        // weapon fills an empty place, or is dropped if something else has come in.
        if (IsSwapped(player, place)) continue;
        if (place == kNoWeapon) place = player.m_anRealWeapon[slot];
        player.m_anRealWeapon[slot] = kNoWeapon;
    }
}

void SwitchTo(CPlayerObj& player, int slot, std::uint16_t weapon, const SwapSteps& steps) {
    CWeapon* const instance = GetWeapon(weapon);
    if (!instance) return;
    // The lent weapon stays in hand, so neither m_pWeapon nor the current slot changes here.
    if (player.m_bLentWeapon && slot == kTargetSlotPrimary) {
        player.m_nStowedWeapon = weapon;  // it waits until the lent one is given back
        if (steps.m_bRefill) Refill(player, *instance);
        return TellAboutWeapons(player);
    }
    player.SendJumaChangeWeapon(instance->m_nWeaponId);
    // The change of slots takes away what is in hand, and that is the new one already.
    if (player.m_pWeapon && player.m_pWeapon != instance) player.m_pWeapon->PutAway();
    player.m_pWeapon = instance;
    if (steps.m_bIntoBag)
        PutIntoSlot(player, slot, weapon);
    else
        player.SetWeaponSlotItem(slot, weapon);
    if (steps.m_bRefill) player.RefillWeaponSlot(slot);
    player.SetCurrentWeapon(slot, {.m_bResetModes = true});
    TellAboutWeapons(player);
}

void SwitchToOther(CPlayerObj& player, std::uint16_t except, const SwapSteps& steps, std::string_view logText) {
    // The text is a format for three numbers, so a caller's text must take exactly these. It is
    // logged before the search, whether or not a weapon is found.
    PrintLog(PrintLevel::Information, logText, int{kTargetSlotMelee}, -1, GetWeaponTableSize());
    for (int slot = kTargetSlotPrimary; slot <= kTargetSlotThrowable3; ++slot) {
        const std::uint16_t weapon = player.GetWeaponSlotItem(slot);
        // Passing kNoWeapon as the exception excludes nothing, since GetWeapon rejects empty slots
        // anyway.
        if (weapon != except && GetWeapon(weapon)) return SwitchTo(player, slot, weapon, steps);
    }
}

void ReleaseSecondPart(CPlayerObj& player) {
    player.m_pAltWeapon = nullptr;
    player.m_bAltWeapon = false;
    player.SendAckSwapSubWeapon();
}

void LeaveSlot(CPlayerObj& player, WeaponPlace& weapon, std::string_view logText) {
    if (!weapon.IsSet()) return;
    // The parameter refers to the player's own field, which is cleared below, so the handle is
    // copied for the release at the end.
    const WeaponPlace ended = weapon;
    // The weapon has already gone out of the world in another way: there is nothing to release,
    // and only the slots need sorting out.
    if (ended == kNoWeapon) {
        weapon = kNoWeapon;
        return ReturnOwnWeapons(player);
    }
    const CWeapon& instance = *GetWeapon(ended);
    const int slot = GetSwapSlot(player, instance);
    // A monster may have seized him with it in hand: then he takes another one afterwards.
    SavedWeapon& saved = player.m_SavedWeapon;
    if (&weapon != &saved.m_nModeWeapon && saved.m_nWeaponId == instance.m_nWeaponId) saved.m_nWeaponId = -1;
    weapon = kNoWeapon;
    // If something else has taken the slot meanwhile, it stays, and only the memory of own weapons
    // is tidied up.
    if (WeaponPlace& place = GetPlaceBelow(player, slot); IsPartOf(place, instance)) {
        BagSlot* const bagSlot = player.GetWornBagSlot(slot);
        // This has to be asked before PutFormerWeaponBack, which changes the place; afterwards the
        // bag's handle would be compared with the wrong weapon.
        const bool isInBag = bagSlot && bagSlot->m_nWeapon == place;
        PutFormerWeaponBack(player, slot, logText);
        if (isInBag) bagSlot->m_nWeapon = place;
    } else {
        ReturnOwnWeapons(player);
    }
    // The pointer is cleared before the release so that it doesn't outlive its weapon. EndSwap
    // also reads the null as an empty hand.
    if (player.m_pWeapon && IsPartOf(player.m_pWeapon->m_nHandle, instance)) player.m_pWeapon = nullptr;
    ReleaseWeaponWithLinked(ended);
}

void EndSwap(CPlayerObj& player, WeaponPlace& weapon, int slotInHand, const SwapSteps& steps,
             const SwapLogTexts& logTexts) {
    LeaveSlot(player, weapon, logTexts.m_sLostOwn);
    if (player.m_bLentWeapon) {  // that one stays in hand, or comes back into it
        if (!player.m_pWeapon) player.SetCurrentWeapon(kTargetSlotPrimary, {.m_bResetModes = true});
        return TellAboutWeapons(player);
    }
    if (HoldsDefenceItem(player)) return TellAboutWeapons(player);
    ReleaseSecondPart(player);
    const auto find = [&](int slot) { return GetWeapon(player.GetWeaponSlotItem(slot)); };
    // A grenade slot that has run out leads to the melee weapon, and if that is missing too,
    // SwitchToOther takes the first weapon it finds.
    const int slot = IsUseful(find(slotInHand), slotInHand) ? slotInHand : int{kTargetSlotMelee};
    if (find(slot))
        SwitchTo(player, slot, player.GetWeaponSlotItem(slot), steps);
    else
        SwitchToOther(player, kNoWeapon, steps, logTexts.m_sNothingToHold);
}

// ---- The weapon of a level

void CPlayerObj::SendFalCustomTimeLeft(float time, float duration) {
    SendToClient(
        Pack(MSG_SC_FALCUSTOMTIMELEFT, GAMEPROTO_SC_FALCUSTOMTIMELEFT{.m_fTime = time, .m_fDuration = duration}),
        m_hClient);
}

void CPlayerObj::StartLevelWeaponSwap() {
    const std::uint16_t weapon = CreateSwapWeapon(*this, m_LevelWeapon.m_nWeaponId);
    // The new weapon must exist before the old swap is ended; if it can't be created, a running
    // level weapon stays in place.
    if (!GetWeapon(weapon)) return;
    LeaveSlot(*this, m_LevelWeapon.m_nWeapon);
    m_LevelWeapon.m_bActive = true;
    // The order of the two conditions matters: with a lent weapon the exchange isn't reached, and
    // the skill weapon keeps its flag. Otherwise the skill weapon leaves the slot before
    // KeepOwnWeapon looks at it.
    if (!m_bLentWeapon && std::exchange(m_bBossSkillWeapon, false)) {
        LeaveSlot(*this, m_nBossSkillWeapon);
        ReleaseSecondPart(*this);
    }
    KeepOwnWeapon(*this, kTargetSlotPrimary);
    m_LevelWeapon.m_nWeapon = weapon;
    if (!m_bLentWeapon) m_nCurrentWeaponSlot = kTargetSlotPrimary;
    SwitchTo(*this, kTargetSlotPrimary, weapon, kLevelWeaponSteps);
}

void CPlayerObj::SendChangeOriginalWeapon() {
    constexpr SwapLogTexts kTexts{
        "[SendChangeOriginalWeapon][NULL]Slot = %d, weaponindex = %d, weaponnum = %d",
        "[SendChangeOriginalWeapon][tFALCustomIndex == m_RealMainWeaponIndex]",
    };
    // Without an active level weapon there is no swap to end. The player then changes to the first
    // weapon that isn't the skill's, unless a lent one is in hand.
    if (std::exchange(m_LevelWeapon.m_bActive, false))
        EndSwap(*this, m_LevelWeapon.m_nWeapon, m_nCurrentWeaponSlot, kLevelWeaponSteps, kTexts);
    else if (!m_bLentWeapon)
        SwitchToOther(*this, m_nBossSkillWeapon, kLevelWeaponSteps, kTexts.m_sNothingToHold);
}

// ---- The weapon of the special-weapon manager

void CPlayerObj::StartSpecialWeaponSwap(std::uint16_t weaponId, bool restored) {
    const WeaponBute* const record = GetWeaponBute(weaponId);
    // The slot number indexes m_anRealWeapon and the slots below, so a record with a slot out of
    // range is turned away here.
    if (!record || record->TargetSlot < 0 || record->TargetSlot >= kWeaponSlots) return;
    const std::uint16_t weapon = CreateSwapWeapon(*this, weaponId);
    if (!GetWeapon(weapon)) return;
    // KeepOwnWeapon doesn't look behind a defence item, so that item has to be given back before
    // it runs, or it would be remembered as the player's own weapon.
    GiveDefenceItemBack(*this);
    RestoreSlotWeapon();
    LeaveSlot(*this, m_nSpecialWeapon);
    KeepOwnWeapon(*this, record->TargetSlot);
    m_nSpecialWeapon = weapon;
    m_SpecialWeapon = {.m_nWeaponId = weaponId, .m_nSlot = record->TargetSlot, .m_bRestored = restored};
    m_nCurrentWeaponSlot = record->TargetSlot;
    SwitchTo(*this, record->TargetSlot, weapon, {.m_bIntoBag = true, .m_bRefill = true});
}

/// After a grab there is no special weapon, but that of the mode, and it goes in the same way.
void CPlayerObj::SendChangeRealWeapon() {
    constexpr SwapLogTexts kTexts{
        "[SendChangeRealWeapon][NULL]Slot = %d, weaponindex = %d, weaponnum = %d",
        "[SendChangeRealWeapon][tSPWeaponIndex == m_RealMainWeaponIndex]\n",
    };
    WeaponPlace& weapon = HasSpecialWeapon() ? m_nSpecialWeapon : m_SavedWeapon.m_nModeWeapon;
    // No refill here: a weapon that comes back has the rounds it had, unless it had to be made
    // anew from the bag. IsSet also lets a handle through whose weapon is gone, so that LeaveSlot
    // can still sort out the slots.
    if (weapon.IsSet()) EndSwap(*this, weapon, m_nCurrentWeaponSlot, {.m_bIntoBag = true}, kTexts);
    m_SpecialWeapon.m_nWeaponId = 0;
    m_SpecialWeapon.m_bRestored = true;
}

CWeapon* CPlayerObj::GetWeaponChangeWeapon() const { return GetWeapon(m_nSpecialWeapon); }
