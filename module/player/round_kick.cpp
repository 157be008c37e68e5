// The round kick of the AI modes, as its client starts and ends it.

#include "player/player_obj.h"
#include "protocol/combat.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

/// The start kicks and the end lets go. An end without a start would make the player invulnerable.
void CPlayerObj::OnReqRoundKick(const GAMEPROTO_CS_REQ_ROUNDKICK& request) {
    constexpr float kProtection = 2;  // seconds
    constexpr std::size_t kLongestId = 11;
    if (request.m_nPlayer != tCharacterIndex) return;
    if (request.m_bStart) {
        SendRoundKickResult(TruncateToInt32(m_fRoundKickCost), false);
        m_bRoundKickArmed = true;
        return;
    }
    if (!m_bAlive) return;
    if (m_bRoundKickArmed) {
        StartSuperModeFor(kProtection);
        m_bRoundKick = m_bRoundKickArmed = false;
        return;
    }
    const UserInfo* const user = GetUserInUse(tCharacterIndex);
    if (user && user->szUserID.size() <= kLongestId)
        PrintLog(PrintLevel::Information,
                 "[RoundKick] Checking Infinite SuperMode Hack form MSG_CS_REQ_ROUNDKICK, USN = %s", user->szUserID);
    else
        PrintLog(PrintLevel::Information,
                 "[RoundKick] Checking Infinite SuperMode Hack form MSG_CS_REQ_ROUNDKICK, PlayerIndex = %d",
                 tCharacterIndex);
    g_pServer->DropClient(m_hClient);
}
