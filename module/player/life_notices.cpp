/*
 * Tells clients about dropped weapons, healing and the round's time; each call builds its notice
 * from the current state and sends it at once. The function for all dropped weapons only filters
 * by record and slot, and the one for a single weapon then decides whether this player hears of
 * it. No state is kept here, so a repeated call sends the notice again with fresh values.
 */
#include "player/life_notices.h"

#include "character/character_mgr.h"
#include "character/senders.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/match_course.h"
#include "protocol/notices.h"
#include "protocol/round.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

void TellOfDroppedWeapon(CPlayerObj& player, const CWeapon& weapon) {
    if (!player.OnDroppedWeaponReq(weapon) || !weapon.m_bDropped || !weapon.m_pRecord) return;
    GAMEPROTO_SC_DROPWEAPON notice = weapon.GetDropNotice();
    notice.m_rRotation = {};
    notice.m_nValid = 1;
    g_pServer->SendToClient(Pack(MSG_SC_DROPWEAPON, notice), player.m_hClient, Delivery::Guaranteed);
}

void TellOfDroppedWeapons(CPlayerObj& player, int targetSlot) {
    for (const CWeapon* const weapon : GetDroppedWeapons())
        if (weapon->m_pRecord && (targetSlot == -1 || weapon->m_pRecord->TargetSlot == targetSlot))
            TellOfDroppedWeapon(player, *weapon);
}

void ShowHealing(CCharacter& character) {
    character.SendThirdPlayerHpToAll();
    SendHPInfo(character.m_hObject, character.m_nHealth, kNoPlayer, false, nullptr, nullptr);
    SendClientFXSimple("ai_hp", character.m_hObject, nullptr, nullptr, 0);
}

void SendRoundTimeTo(HCLIENT client) {
    const auto send = [client](const MessageWriter& message) {
        g_pServer->SendToClient(message, client, Delivery::Guaranteed);
    };
    // Whole seconds that count up serve the wave mode and two AI modes; the others get the time
    // left and everybody's health.
    RoundTimeNotice played{.m_nSeconds = TruncateToUInt16(g_pRoundMgr->m_fRoundPlayTime)};
    if (GetGameType() == kGameTypeWave) return send(Pack(MSG_SC_WAVEROUNDTIME, played));
    if (IsOneOf(GetGameType(), kGameTypeAI2, kGameTypeAI3)) return send(Pack(MSG_SC_ROUNDPASSEDTIME, played));

    GAMEPROTO_SC_ROUNDTIMELEFT left{.m_fTimeLeft = g_pRoundMgr->m_fRoundTimeLeft};
    // A slot without a character reports 0, so each index in the notice remains the character's
    // slot.
    std::ranges::transform(g_pCharacterMgr->GetSlots(), left.m_nHealth.begin(), [](const CCharacter* character) {
        return static_cast<std::uint16_t>(character ? character->m_nHealth : 0);
    });
    send(Pack(MSG_SC_ROUNDTIMELEFT, left));
}
