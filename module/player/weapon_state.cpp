// What a client reports of its own weapons: reloads, the slots, scope and laser sight.

#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/pickups.h"
#include "protocol/player.h"
#include "protocol/player_motion.h"
#include "protocol/player_requests.h"
#include "protocol/weapon.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <utility>

namespace {

// Both burst modes in one mask. OnAmmoReloadCanceled looks for it among the right-click flags.
constexpr std::uint32_t kBurstFire = WeaponFlag::ThreeRepeatFireMode | WeaponFlag::TwoRepeatFireMode;
// Clients report scope values in tenths: 25 becomes 2.5.
constexpr float kScopeStep = 0.1f;

/// Most special weapons are taken back when they are empty. Care packages also hold ordinary guns, whose type is 0.
bool CanReload(const CWeapon* specialWeapon) {
    // No weapon, or a weapon without a record, ends up as a null record and so counts as not
    // reloadable.
    const WeaponBute* const record = specialWeapon ? specialWeapon->m_pRecord : nullptr;
    return record && IsOneOf(record->SpecialWeaponType, 0, 5, 12);
}

}  // namespace

// ---- Reloads

void CPlayerObj::OnAmmoReload(const GAMEPROTO_CS_AMMORELOAD& request) {
    CWeapon* const weapon = GetActiveWeapon();
    if (const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr) {
        // For a shotgun the reported value is replaced by 0; a value of 2000 from another weapon
        // class is passed on as 2000.
        HackAnim::SetReloadBanTime(this, record->WeaponClass == kWeaponClassShotgun ? 0 : request.m_nValue);
        // Stays set until OnReloadFinish clears it.
        if (TestWeaponFlags(kReloadFlags, weapon->m_nWeaponId, WeaponFlag::WhenReloadThrowAttack))
            m_bReloadAttachment = true;
    }
    // Comes after the ban time and the attachment flag, so both are set even when the reload stops
    // here. Without a special weapon the code goes on, even if there is no active weapon.
    if (HasSpecialWeapon() && !CanReload(weapon)) return;
    OnReload();
    if (m_bReloadRunning) m_bReloadConfirmed = true;
    TechCardHook_OnAmmoReload(this, weapon);
}

// Works on the weapon named by the handle, which need not be the one in hand.
void CPlayerObj::OnAmmoReloadCanceled(const GAMEPROTO_CS_AMMORELOAD_CANCELED& request) {
    CWeapon* const weapon = GetOwnWeapon(*this, request.m_nWeaponHandle);
    // A negative clip means that no reload is going on; 0 still counts as one.
    if (!weapon || weapon->m_nReloadClip < 0) return;  // none is going on
    weapon->CancelReload();
    HackAnim::CancelReload(this, weapon->m_nHandle);
    // With m_bReloadToConfirm cleared, a later OnReloadFinish no longer makes up for the reload by
    // calling OnReload.
    if (TestWeaponFlags(kRightClickFlags, weapon->m_nWeaponId, kBurstFire))
        m_bReloadRunning = m_bReloadToConfirm = false;
}

void CPlayerObj::OnReloadFinish(const GAMEPROTO_CS_RELOAD_FINISH& request) {
    // The time is checked before the weapon, so the check also runs with empty hands.
    HackAnim::CheckValidTime(this, request.m_nTime);
    if (!m_pWeapon) return;
    // A reload that still waits for confirmation is carried out now: ammunition first, then the
    // report of it, then the flags, so that it isn't done twice.
    if (m_bReloadToConfirm) {
        OnReload();
        SendAIShotInfo();
        m_bReloadRunning = m_bReloadToConfirm = m_bReloadConfirmed = false;
    }
    m_pWeapon->FinishReload();
    TechCardHook_OnReloadFinish(this, m_pWeapon);
    if (m_pWeapon->m_pRecord && m_pWeapon->m_pRecord->DMZType == kDoubleMagazine) {
        // The exchange empties the member before Detach gets the old handle, so AttachToHand
        // starts without a model.
        g_pServer->Detach(std::exchange(m_hWeaponModel, {}));
        AttachToHand(*this, *m_pWeapon);
    }
    m_bReloadAttachment = false;
}

// ---- Weapons

/// What was there goes, also out of the hand. The bomb is the match's alone to give.
void CPlayerObj::OnSetWeaponSlot(const GAMEPROTO_CS_SET_WEAPONSLOT& request) {
    const int slot = request.m_nSlot;
    const WeaponBute* const bute = GetWeaponBute(request.m_nWeaponId);
    if (slot >= kWeaponSlots || !m_bAlive || (bute && bute->WeaponClass == kWeaponClassBomb)) return;
    const std::uint16_t handle = CreateWeapon(request.m_nWeaponId, tCharacterIndex);
    if (CWeapon* const weapon = GetWeapon(handle)) weapon->FillUp();
    const CWeapon* const old = GetWeapon(GetWeaponSlotItem(slot));
    // Has to be found out before EmptySlot, while the old weapon can still be looked up. IsPartOf
    // also covers a weapon in hand that belongs to the one in the slot.
    const bool wasInHand = old && m_pWeapon && IsPartOf(m_pWeapon->m_nHandle, *old);
    EmptySlot(*this, slot);
    PutIntoSlot(*this, slot, handle);
    if (!wasInHand) return;
    // Belongs to the weapon that has gone, so it is cleared before the switch to the new one.
    m_bAltWeapon = false;
    SetCurrentWeapon(slot, {.m_bHideOld = true});
}

// The result tells whether the message could be read, not whether the slot was changed.
bool CPlayerObj::OnSetWeaponSlotReq(MessageReader message) {
    GAMEPROTO_CS_SET_WEAPONSLOT request;
    const bool isRead = request.Read(message);
    OnSetWeaponSlot(request);
    return isRead;
}

void CPlayerObj::OnChangeVScope(const GAMEPROTO_CS_CHANGE_VSCOPE& request) {
    if (!m_pWeapon) return;
    // Set before the notice, which is given just the weapon and not the request.
    m_pWeapon->SetScopeValue(request.m_nKind, request.m_fValue * kScopeStep);
    SendChangeVScope(*m_pWeapon);
}

void CPlayerObj::OnDroppedWeaponQuery(const GAMEPROTO_CS_DROPPEDWEAPON_REQ& request) {
    // A handle that leads to no weapon gets no answer.
    if (const CWeapon* const weapon = GetWeapon(request.m_nWeaponHandle)) TellOfDroppedWeapon(*this, *weapon);
}

// Sends the two reported values back to the same client as they came; nothing is stored.
void CPlayerObj::SendLaserSight(const GAMEPROTO_CS_SPECIALWEAPON_LASERSIGHT& request) {
    SendToClient(Pack(MSG_SC_SPECIALWEAPON_LASERSIGHT,
                      GAMEPROTO_SC_SPECIALWEAPON_LASERSIGHT{.m_nValues = {request.m_nFirst, request.m_nSecond}}),
                 {});
}
