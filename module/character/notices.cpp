// Small notices about a character to the clients.

#include "protocol/notices.h"
#include "character/achievements.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/player.h"
#include "protocol/player_health.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <utility>

// Runs OnScoreInfoOnOff once with the board marked as open and no wait left, then puts the earlier
// flag back. The second reset drops any wait that the call may have set.
void CCharacter::SendScoreBoardOnce() {
    const bool isOpen = std::exchange(m_bScoreBoard, true);
    m_nScoreBoardWait = 0;
    OnScoreInfoOnOff();
    m_bScoreBoard = isOpen;
    m_nScoreBoardWait = 0;
}

void CCharacter::SendCurrentWeaponTo(HCLIENT client) {
    // The notice names the weapon by its object in the world and by its id, so nothing is sent
    // until the weapon, its record and the character's own object exist.
    if (!m_pWeapon || !m_pWeapon->m_pRecord || !m_hObject) return;
    GAMEPROTO_SC_SETCURWEAPON notice{.m_nPlayer = tCharacterIndex,
                                     .m_hPlayer = m_hObject,
                                     .m_hWeapon = m_pWeapon->m_hWorldObject,
                                     .m_nWeaponId = m_pWeapon->m_nWeaponId,
                                     .m_nItemAmmoKind = static_cast<std::int16_t>(m_nItemAmmoKind),
                                     .m_anLoadout = m_pWeapon->m_anLoadout};
    // Only player objects have a bag; for others the field keeps its default.
    if (const auto* const player = dynamic_cast<const CPlayerObj*>(this)) notice.m_nLoadout = player->m_nBag;
    g_pServer->SendToClient(Pack(MSG_SC_SETCURWEAPON, notice), client, Delivery::Guaranteed);
}

void CCharacter::SendAchieveInfo() {
    if (IsComputerPlayer()) return;
    GAMEPROTO_SC_ACHIEVE_INFO notice;
    int key = 0;
    // The size of the array in the notice decides how many achievements are asked for. Keys count
    // from 1, so the first element holds key 1 and the third key 3.
    for (auto& achievement : notice.m_Achievements) {
        // These values go to the client as they are if GetAchieve fills nothing in.
        AchieveEntry entry{.m_nMainCode = -1, .m_nLevel = -1, .m_nValue = -1};
        m_pAchieve->GetAchieve(++key, entry);
        achievement = {entry.m_nMainCode, entry.m_nLevel, key, entry.m_nValue};
    }
    g_pServer->SendToClient(Pack(MSG_SC_ACHIEVE_INFO, notice), GetClientOf(this), Delivery::Guaranteed);
}

// The scope is that of the weapon passed in, which need not be the one in hand.
void CCharacter::SendChangeVScope(const CWeapon& weapon) {
    SendToClient(Pack(MSG_SC_CHANGE_VSCOPE,
                      GAMEPROTO_SC_CHANGE_VSCOPE{.m_nPlayer = tCharacterIndex, .m_afScope = weapon.m_afScope}),
                 {});
}

void CCharacter::SendTeamMatchAssistNotify() {
    SendToClient(
        Pack(MSG_SC_TEAMMATCH_ASSIST_NOTIFY, GAMEPROTO_SC_TEAMMATCH_ASSIST_NOTIFY{.m_nPlayer = tCharacterIndex}), {});
}

// Goes to observers alone, each through a message of its own; empty slots are skipped.
void SendAttackSuccessToPlayers(std::uint8_t attacker) {
    for (const CCharacter* const observer : g_pCharacterMgr->GetSlots())
        if (observer && observer->m_nCharacterKind == kCharacterObserver)
            g_pServer->SendToClient(
                Pack(MSG_SC_ATTACKSUCCESS_PLAYER, GAMEPROTO_SC_ATTACKSUCCESS_PLAYER{.m_nPlayer = attacker}),
                GetClientOf(observer), Delivery::Guaranteed);
}
