// A defence weapon that waits to be placed: the player holds its item, and the weapon that he had in hand comes back.

#include "modes/aimode/held_items.h"
#include "character/lookups.h"
#include "character/weapon_steps.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/defence/defence_weapon.h"

#include <algorithm>

namespace {

/// The bag has nothing to do with it.
void Hold(CPlayerObj& player, int slot) {
    player.SetCurrentWeapon(slot, {.m_bHideOld = true, .m_bResetModes = true, .m_bNoSound = true});
    player.SendWeapons();
}

}  // namespace

bool CAIModePlayerControllerEx::HoldsSpecialItem() const { return m_pWeapon && IsSpecialItem(m_pWeapon->m_nWeaponId); }

/// Some special weapons are such items too, but not to be put away.
bool CAIModePlayerControllerEx::HasTakenItem() const { return m_pWeapon && m_pWeapon->m_nHandle == m_nItemInHand; }

bool CAIModePlayerControllerEx::TakeItemInHand(std::uint16_t weaponHandle) {
    if (!CanHoldItem() || m_bOnRappel || !GetWeapon(weaponHandle)) return false;
    if (!HasTakenItem()) m_nWeaponBeforeItem = GetWeaponSlotItem(m_nCurrentWeaponSlot);
    m_nItemInHand = weaponHandle;
    SetWeaponSlotItem(m_nCurrentWeaponSlot, weaponHandle);
    Hold(*this, m_nCurrentWeaponSlot);
    return true;
}

bool CAIModePlayerControllerEx::PutItemAway() {
    if (!HasTakenItem()) return false;
    TakeItemBack();
    return true;
}

int CAIModePlayerControllerEx::GetTakenKind() const {
    const CWeapon* const item = GetWeapon(m_nItemInHand);
    return item ? GetSpecialItemKind(item->m_nWeaponId) : int{kDefenceNone};
}

/// His own defence weapon, picked up and not placed again, goes with its item: he couldn't take another one.
void CAIModePlayerControllerEx::TakeItemBack() {
    const int kind = GetTakenKind();
    if (kind == kDefenceNone) return;
    CAI2DefenceWeapon* const waiting =
        m_DefenceSystem.IsAI3Selected(kind) ? m_DefenceSystem.FindPickedUp(kind) : nullptr;
    if (waiting) waiting->SetRemoveRequested(true);
    const bool isInHand = HasTakenItem();
    const auto putBack = [this](WeaponPlace& place) {
        if (place == m_nItemInHand) place = m_nWeaponBeforeItem;
    };
    putBack(m_nStowedWeapon);
    std::ranges::for_each(SlotsInUse(*this), putBack);
    m_nItemInHand = m_nWeaponBeforeItem = kNoWeapon;
    const int slot = m_nCurrentWeaponSlot;
    if (isInHand) Hold(*this, GetWeaponSlotItem(slot) != kNoWeapon ? slot : GetNextSlot(*this));
}

void CAIModePlayerControllerEx::GiveItemBack() { m_DefenceSystem.RefundHeld(*this); }

WeaponPlace& CAIModePlayerControllerEx::GetPlaceBehindItem(WeaponPlace& place) {
    return place != kNoWeapon && place == m_nItemInHand ? m_nWeaponBeforeItem : place;
}

CAI2DefenceWeapon* CAIModePlayerControllerEx::GetPlasmaShocker() {
    return m_DefenceSystem.CountActive(kDefencePlasmaShocker) > 0 ? m_DefenceSystem.FindByKind(kDefencePlasmaShocker)
                                                                  : nullptr;
}

// --- What would lose the weapon that waits

bool CAIModePlayerControllerEx::ChangeWeapon(int slot) {
    return !HoldsSpecialItem() && AIModePlayerController::ChangeWeapon(slot);
}

bool CAIModePlayerControllerEx::ChangeWeaponBySwitch(int slot) {
    return !HoldsSpecialItem() && AIModePlayerController::ChangeWeaponBySwitch(slot);
}

void CAIModePlayerControllerEx::OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON& request) {
    if (!HoldsSpecialItem()) AIModePlayerController::OnReqDropWeapon(request);
}

void CAIModePlayerControllerEx::ForceDropWeapon() {
    if (!HoldsSpecialItem()) AIModePlayerController::ForceDropWeapon();
}

void CAIModePlayerControllerEx::OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    GiveItemBack();
    AIModePlayerController::OnMsgWearSackReq(request);
}

/// A monster seizes him: what he gets back afterwards is his own weapon.
bool CAIModePlayerControllerEx::ChangeToModeWeaponA(std::uint16_t weaponId) {
    GiveItemBack();
    return AIModePlayerController::ChangeToModeWeaponA(weaponId);
}

WeaponPlace& GetPlaceBehindDefenceItem(CPlayerObj& player, WeaponPlace& place) {
    auto* const holder = dynamic_cast<CAIModePlayerControllerEx*>(&player);
    return holder ? holder->GetPlaceBehindItem(place) : place;
}

bool HoldsDefenceItem(const CPlayerObj& player) {
    const auto* const holder = dynamic_cast<const CAIModePlayerControllerEx*>(&player);
    return holder && holder->HasTakenItem();
}

void GiveDefenceItemBack(CPlayerObj& player) {
    if (auto* const holder = dynamic_cast<CAIModePlayerControllerEx*>(&player)) holder->GiveItemBack();
}
