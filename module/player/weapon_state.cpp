// What a client reports of its own weapons: reloads, the scope, the weapons of a resumed match; and defusing the bomb.

#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/tech_card_hooks.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/notices.h"
#include "protocol/pickups.h"
#include "protocol/player.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/weapon.h"
#include "rules/resume.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int kDoubleMagazine = 1;  // "DMZType": each reload shows the weapon's other model
constexpr std::uint32_t kBurstFire = WeaponFlag::ThreeRepeatFireMode | WeaponFlag::TwoRepeatFireMode;
constexpr float kScopeStep = 0.1f;
constexpr int kPlantKit = 7, kDefuseKit = 8;  // use kinds

/// Most special weapons are taken back when they are empty.
bool CanReload(const CWeapon* specialWeapon) {
    const WeaponBute* const record = specialWeapon ? specialWeapon->m_pRecord : nullptr;
    return record && IsOneOf(record->SpecialWeaponType, 5, 12);
}

/// With the rounds that the client still has, or those that the weapon comes with.
ResumedWeapon Resume(const GAMEPROTO_CS_CLIENT_RESUME_INFO::Weapon& report, const WeaponBute& record) {
    ResumedWeapon weapon{.nId = report.m_nWeaponId, .nClip = report.m_nClip, .nReserve = report.m_nReserve};
    if (!report.m_bHasAmmo) {
        weapon.nClip = GetWeaponBaseClip(report.m_nWeaponId);
        weapon.nReserve = GetWeaponBaseReserve(record, true);
    }
    return weapon;
}

}  // namespace

// ---- Reloads

void CPlayerObj::OnAmmoReload(const GAMEPROTO_CS_AMMORELOAD& request) {
    CWeapon* const weapon = GetActiveWeapon();
    if (const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr) {
        HackAnim::SetReloadBanTime(this, record->WeaponClass == kWeaponClassShotgun ? 0 : request.m_nValue);
        if (TestWeaponFlags(kReloadFlags, weapon->m_nWeaponId, WeaponFlag::WhenReloadThrowAttack))
            m_bReloadAttachment = true;
    }
    if (HasSpecialWeapon() && !CanReload(weapon)) return;
    OnReload();
    if (m_bReloadRunning) m_bReloadConfirmed = true;
    TechCardHook_OnAmmoReload(this, weapon);
}

void CPlayerObj::OnAmmoReloadCanceled(const GAMEPROTO_CS_AMMORELOAD_CANCELED& request) {
    CWeapon* const weapon = GetOwnWeapon(*this, request.m_nWeaponHandle);
    if (weapon) weapon->CancelReload();
    HackAnim::ClearBans(this);
    if (weapon && TestWeaponFlags(kRightClickFlags, weapon->m_nWeaponId, kBurstFire))
        m_bReloadRunning = m_bReloadToConfirm = false;
}

void CPlayerObj::OnReloadFinish(const GAMEPROTO_CS_RELOAD_FINISH& request) {
    HackAnim::CheckValidTime(this, request.m_nTime);
    if (!m_pWeapon) return;
    if (m_bReloadToConfirm) {
        OnReload();
        SendAIShotInfo();
        m_bReloadRunning = m_bReloadToConfirm = m_bReloadConfirmed = false;
    }
    m_pWeapon->FinishReload();
    TechCardHook_OnReloadFinish(this, m_pWeapon);
    if (m_pWeapon->m_pRecord && m_pWeapon->m_pRecord->DMZType == kDoubleMagazine) {
        g_pServer->Detach(std::exchange(m_hWeaponModel, {}));
        AttachToHand(*this, *m_pWeapon);
    }
    m_bReloadAttachment = false;
}

// ---- Weapons

/// What was there goes, also out of the hand.
void CPlayerObj::OnSetWeaponSlot(const GAMEPROTO_CS_SET_WEAPONSLOT& request) {
    const int slot = request.m_nSlot;
    if (slot >= kWeaponSlots) return;
    const std::uint16_t handle = CreateWeapon(request.m_nWeaponId, tCharacterIndex);
    if (CWeapon* const weapon = GetWeapon(handle)) {
        weapon->SetClipAmmo(weapon->GetMaxClip());
        weapon->SetReserveAmmo(weapon->GetMaxReserveAmmo());
    }
    const CWeapon* const old = GetWeapon(EmptySlot(*this, slot));
    const bool wasInHand = old && m_pWeapon && IsPartOf(m_pWeapon->m_nHandle, *old);
    if (old) ReleaseOwnWeapon(*this, old->m_nHandle);
    PutIntoSlot(*this, slot, handle);
    if (!wasInHand) return;
    m_bAltWeapon = false;
    SetCurrentWeapon(slot, {.m_bHideOld = true});
}

void CPlayerObj::OnChangeVScope(const GAMEPROTO_CS_CHANGE_VSCOPE& request) {
    if (!m_pWeapon || !std::isfinite(request.m_fValue)) return;
    m_pWeapon->SetScopeValue(request.m_nKind, request.m_fValue * kScopeStep);
    SendChangeVScope(*m_pWeapon);
}

void CPlayerObj::OnDroppedWeaponQuery(const GAMEPROTO_CS_DROPPEDWEAPON_REQ& request) {
    if (const CWeapon* const weapon = GetWeapon(request.m_nWeaponHandle)) TellOfDroppedWeapon(*this, *weapon);
}

// ---- Coming back

void CPlayerObj::OnClientResumeInfo(const GAMEPROTO_CS_CLIENT_RESUME_INFO& report) {
    PrintLogMsg(120, tCharacterIndex, report.m_nHealth);
    ResumeRecord* const record = m_bAlive ? nullptr : FindResumeRecord(tCharacterIndex);
    if (!record) return;

    record->nHealth = report.m_nHealth;
    record->bDead = report.m_nHealth == 0;
    record->nWeaponSlot = report.m_nWeaponSlot;
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        record->tWeapon[slot] = {};
        const GAMEPROTO_CS_CLIENT_RESUME_INFO::Weapon& weapon = report.m_Weapons[slot];
        const WeaponBute* const bute = GetWeaponBute(weapon.m_nWeaponId);
        if (!bute || bute->TargetSlot != slot) continue;
        record->tWeapon[slot] = Resume(weapon, *bute);
        PrintLog(PrintLevel::Debug, "Setting Weapontype %d For Character : %d\r\n", weapon.m_nWeaponId,
                 tCharacterIndex);
    }
}

void CPlayerObj::OnRespawnAck(const GAMEPROTO_CS_RESPAWN_ACK& request) {
    if (!IsFinite(request.m_vPosition)) return;
    SendVelocity(request.m_vPosition, {}, true, false, true);
    m_bRespawnAck = m_bTransformAllowed = true;
    HackFullbag::SetFireSkip(this, false);
    HackCheckUserPosition::SetRespawnPosition(this, request.m_vPosition);
    HackCheckUserPosition::Reset(this);
    ReportSubZonePosition(this, request.m_vPosition);
}

/// It is always the same slot, whoever asks. But nobody dresses another player.
void CPlayerObj::OnSetCharacter(const GAMEPROTO_CS_SET_CHARATER& request) {
    constexpr int kSlot = 8;
    const auto* const other = dynamic_cast<const CPlayerObj*>(GetCharacterInSlot(kSlot));
    if (other && other != this) return;
    GetUserInfoSlot(kSlot)->tCharItemInfoIndex = request.m_nCharacterItem;
}

// ---- The bomb

void CPlayerObj::OnDefuseStart(const GAMEPROTO_CS_REQ_CANDEFUSEC4& request) {
    if (!OnReqCanDefuseC4()) return;
    SendToClient(Pack(MSG_SC_ACK_CANDEFUSEC4, GAMEPROTO_SC_ACK_CANDEFUSEC4{}), m_hClient);
    HackC4Kit::OnStart(this, 1, 0);
    const bool hasKit = FindInventoryEntryByKey(kDefuseKit) || FindInventoryEntryByKey(kPlantKit);
    SendToClient(Pack(MSG_SC_START_DEFUSE_C4,
                      GAMEPROTO_SC_START_DEFUSE_C4{
                          .m_fTime = request.m_fDefuseTime, .m_nPlayer = tCharacterIndex, .m_bKit = hasKit}),
                 {});
}

void CPlayerObj::OnDefuseSuccess(const GAMEPROTO_CS_DEFUSEC4_SUCCESS&) {
    if (m_bAlive && !HackC4Kit::Check(this)) OnDefuseC4Success();
}

void CPlayerObj::OnDefuseCancel(const GAMEPROTO_CS_CANCELDEFUSEC4&) {
    PrintLogMsg(117);
    CancelDefuse();
}

void CPlayerObj::OnBombQuery(const GAMEPROTO_CS_C4HOBJECT_REQ&) {
    SendToClient(Pack(MSG_SC_SENDC4OBJECT, GetBombNotice()), m_hClient);
}
