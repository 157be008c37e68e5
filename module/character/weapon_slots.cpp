// Weapon slots, and how a character changes between them.

#include "character/weapon_steps.h"

#include "equipment/weapon.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

/// The steps that every change begins with.
void PrepareWeaponChange(CCharacter& character, int slot) {
    // Both steps here come before the slot number is checked, so they also run for a number that
    // is no slot.
    const int pose = g_pModel->FindAnimation(character.m_hObject, "M-null-pose");
    character.PlayAnimation(pose, character.m_nUpperTracker, true, 0);
    TechCardHook_OnWeaponSlotChange(&character, slot);
}

bool IsWeaponSlot(int slot) { return slot >= 0 && slot < kWeaponSlots; }

}  // namespace

CWeapon* GetOwnWeapon(const CCharacter& character, std::uint16_t handle) {
    CWeapon* const weapon = GetHeldWeapon(handle);
    return weapon && !weapon->m_bDropped && GetWeaponHolderSlot(handle) == character.tCharacterIndex ? weapon : nullptr;
}

bool IsPartOf(std::uint16_t handle, const CWeapon& weapon) {
    return handle == weapon.m_nHandle ||
           std::ranges::find(weapon.m_LinkedHandles, handle) != weapon.m_LinkedHandles.end();
}

bool CCharacter::ChangeWeapon(int slot) {
    // An immortal is refused here, but ChangeWeaponBySwitch has no such test.
    if (!RuleHook_CanPlayAnimation(this, slot) || m_bImmortal) return false;
    PrepareWeaponChange(*this, slot);
    // A number out of range still returns true, though the weapon in hand stays.
    if (IsWeaponSlot(slot)) SetCurrentWeapon(slot, {.m_bHideOld = true});
    return true;
}

bool CCharacter::ChangeWeaponBySwitch(int slot) {
    if (!RuleHook_CanPlayAnimation(this, slot)) return false;
    PrepareWeaponChange(*this, slot);
    if (IsWeaponSlot(slot)) SwitchWeaponSlot(slot, {.m_bHideOld = true});
    return true;
}

std::uint16_t CCharacter::GetWeaponSlotItem(int slot) const {
    return IsWeaponSlot(slot) ? m_anWeaponSlot[m_nWeaponSlotSet][slot] : kNoWeapon;
}

bool CCharacter::SetWeaponSlotItem(int slot, std::uint16_t handle) {
    if (!IsWeaponSlot(slot)) return false;
    // Only the table changes. The weapon in hand, its model and the clients are left to the
    // caller.
    m_anWeaponSlot[m_nWeaponSlotSet][slot] = handle;
    return true;
}

void CCharacter::RemoveWeaponFromSlots(std::uint16_t handle) {
    // Clears every place with this handle, but only in the slot set in use. m_pWeapon is not
    // touched.
    for (WeaponPlace& place : m_anWeaponSlot[m_nWeaponSlotSet])
        if (place == handle) place = kNoWeapon;
}

void CCharacter::SwapSpareWithSlot6() {
    // Either side may be empty, and a second call undoes the first. The hand is not updated, even
    // if that slot is the current one.
    std::swap(m_anSpareWeapon[0], m_anWeaponSlot[m_nWeaponSlotSet][kTargetSlotBomb]);
}
