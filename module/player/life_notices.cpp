#include "player/life_notices.h"

#include "character/character_mgr.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/match_course.h"
#include "protocol/movement.h"
#include "protocol/notices.h"
#include "protocol/round.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"

#include <algorithm>

GAMEPROTO_SC_SENDC4OBJECT GetBombNotice() {
    if (!g_pExplosive || g_pExplosive->m_nState != BombState::Planted) return {};
    return {.m_hBomb = g_pExplosive->m_hObject,
            .m_bPlanted = true,
            .m_nSite = g_pExplosive->m_nSite,
            .m_vPosition = g_pExplosive->m_vPosition};
}

void AnnouncePlantedBomb() {
    GAMEPROTO_SC_SENDC4OBJECT notice = GetBombNotice();
    if (notice.m_bPlanted) g_pServer->SendToAllClients(Pack(MSG_SC_SENDC4OBJECT, notice), Delivery::Guaranteed);
}

void TellOfDroppedWeapon(CPlayerObj& player, const CWeapon& weapon) {
    if (!player.OnDroppedWeaponReq(weapon) || !weapon.m_bDropped || !weapon.m_pRecord) return;
    GAMEPROTO_SC_DROPWEAPON notice = weapon.GetDropNotice();
    notice.m_rRotation = {};
    notice.m_nValid = 1;
    g_pServer->SendToClient(Pack(MSG_SC_DROPWEAPON, notice), player.m_hClient, Delivery::Guaranteed);
}

void TellOfDroppedWeapons(CPlayerObj& player, int targetSlot) {
    for (int handle = 0; handle < GetWeaponTableSize(); ++handle) {
        const CWeapon* const weapon = GetWeapon(static_cast<std::uint16_t>(handle));
        if (!weapon || !weapon->m_pRecord) continue;
        if (targetSlot == -1 || weapon->m_pRecord->TargetSlot == targetSlot) TellOfDroppedWeapon(player, *weapon);
    }
}

void TellOfBombCarrier(HCLIENT client, std::uint8_t carrier) {
    g_pServer->SendToClient(Pack(MSG_SC_C4_CARRIEDBY, GAMEPROTO_SC_C4_CARRIEDBY{.m_nPlayer = carrier}), client,
                            Delivery::Guaranteed);
}

void SendRoundTimeTo(HCLIENT client) {
    const auto send = [client](const MessageWriter& message) {
        g_pServer->SendToClient(message, client, Delivery::Guaranteed);
    };
    RoundTimeNotice played{.m_nSeconds = TruncateToUInt16(g_pRoundMgr->m_fRoundPlayTime)};
    if (GetGameType() == kGameTypeWave) return send(Pack(MSG_SC_WAVEROUNDTIME, played));
    if (IsOneOf(GetGameType(), kGameTypeAI2, kGameTypeAI3)) return send(Pack(MSG_SC_ROUNDPASSEDTIME, played));

    GAMEPROTO_SC_ROUNDTIMELEFT left{.m_fTimeLeft = g_pRoundMgr->m_fRoundTimeLeft};
    std::ranges::transform(g_pCharacterMgr->GetSlots(), left.m_nHealth.begin(), [](const CCharacter* character) {
        return static_cast<std::uint16_t>(character ? character->m_nHealth : 0);
    });
    send(Pack(MSG_SC_ROUNDTIMELEFT, left));
}

void CPlayerObj::SendWaveRespawn() {
    if (!IsWaveGameType(GetGameType())) return;
    MessageWriter message = Pack(MSG_SC_WAVE_RESPAWN);
    message.WriteObject(m_hObject);
    g_pServer->SendToClient(message, m_hClient, Delivery::Guaranteed);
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
    SendWeaponSlotInfoToClient(0);
    SendGetMyWeapon();
    SendAIShotInfo();
    if (m_hClient) {
        SendWaveRespawn();
        HackAutoAim::SetBaseFromRotation(this, notice.m_rRotation);
        g_pServer->SendToClient(Pack(MSG_SC_RESPAWN, notice), m_hClient, Delivery::Guaranteed);
        PrintLog(PrintLevel::Debug, "Sended MSG_SC_RESPAWN in ResumedRespawn() : %d\r\n", tCharacterIndex);
        if (g_pRoundMgr && g_pRoundMgr->m_fBuyTimeLeft <= 0)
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
