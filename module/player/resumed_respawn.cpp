// A player comes back into a match that goes on from another server, with what his client still knows of him.

#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/client_talk.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"

namespace {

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

void CPlayerObj::OnClientResumeInfo(const GAMEPROTO_CS_CLIENT_RESUME_INFO& report) {
    PrintLogMsg(120, tCharacterIndex, report.m_nHealth);
    ResumeRecord* const record = m_bAlive ? nullptr : FindResumeRecord(tCharacterIndex);
    if (!record) return;

    record->nHealth = report.m_nHealth;
    record->bDead = report.m_nHealth == 0;
    record->nWeaponSlot = report.m_nWeaponSlot;
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        if (slot == kTargetSlotBomb) continue;  // who carries it is the match's to say
        record->tWeapon[slot] = {};
        const GAMEPROTO_CS_CLIENT_RESUME_INFO::Weapon& weapon = report.m_Weapons[slot];
        const WeaponBute* const bute = GetWeaponBute(weapon.m_nWeaponId);
        if (!bute || bute->TargetSlot != slot) continue;
        record->tWeapon[slot] = Resume(weapon, *bute);
        PrintLog(PrintLevel::Debug, "Setting Weapontype %d For Character : %d\r\n", weapon.m_nWeaponId,
                 tCharacterIndex);
    }
}

bool CPlayerObj::ResumedRespawn(bool nano) {
    if (!CCharacter::ResumedRespawn(nano)) {
        PrintLogMsg(172);
        m_bRespawnAck = false;
        return false;
    }
    GAMEPROTO_SC_RESPAWN notice{.m_bResumed = true};
    g_pServer->GetPosition(m_hObject, notice.m_vPosition);
    g_pServer->GetRotation(m_hObject, notice.m_rRotation);
    SendAIScore();
    SendWeapons();
    if (m_hClient) {
        SendWaveRespawn();
        HackAutoAim::SetBaseFromRotation(this, notice.m_rRotation);
        g_pServer->SendToClient(Pack(MSG_SC_RESPAWN, notice), m_hClient, Delivery::Guaranteed);
        ExpectRespawnAck(*this);
        PrintLog(PrintLevel::Debug, "Sended MSG_SC_RESPAWN in ResumedRespawn() : %d\r\n", tCharacterIndex);
        if (g_pRoundMgr && g_pRoundMgr->m_fFreezeTimeLeft <= 0)
            g_pServer->SendToClient(Pack(MSG_SC_BUYSTOPTIMEEND), m_hClient, Delivery::Guaranteed);
    }
    m_bDecision = false;
    AnnouncePlantedBomb();
    if (m_hClient) {
        TellOfDroppedWeapons(*this, kTargetSlotBomb);
        if (GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon) TellOfBombCarrier(m_hClient, tCharacterIndex);
    }
    m_bRespawnAck = false;
    return true;
}
