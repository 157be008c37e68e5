// The round kick of the AI modes.

#include "ai/level/event_objects.h"
#include "ai/manager/object_manager.h"
#include "player/player_obj.h"
#include "protocol/combat.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

namespace {

// Goes into m_fProtectedTime when a kick begins.
constexpr float kRoundKickLength = 10;  // seconds

/// False when the gauge isn't full enough, and in modes without this kick.
bool Kick(CPlayerObj& player) {
    // Set anew with each attempt, so a refused kick also clears what an earlier one has left.
    player.m_bRoundKick = IsAIGameType(GetGameType()) && player.m_fRoundKickGauge >= player.m_fRoundKickCost;
    if (!player.m_bRoundKick) return false;
    player.m_fProtectedTime = kRoundKickLength;
    int& points = player.m_Boost.m_nPoints;
    // The points are what is really spent, and the gauge is then copied from them: 10000 points
    // and a cost of 3000 leave both at 7000. With unlimited kicks the points stay as they are.
    if (!g_bUnlimitedRoundKick) points = std::max(0, TruncateToInt32(points - player.m_fRoundKickCost));
    player.m_fRoundKickGauge = static_cast<float>(points);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->ApplyRoundKick(&player);
    return true;
}

}  // namespace

/// The start kicks and the end lets go, which protects for a moment if there was a kick. Whoever only ends is thrown
/// out; but a respawn may have come in between.
void CPlayerObj::OnReqRoundKick(const GAMEPROTO_CS_REQ_ROUNDKICK& request) {
    constexpr float kProtection = 2;  // seconds
    constexpr std::size_t kLongestId = 11;
    // A player can only kick for himself; a request that names another one is dropped without an
    // answer.
    if (request.m_nPlayer != tCharacterIndex) return;
    if (request.m_bStart) {
        SendRoundKickResult(TruncateToInt32(m_fRoundKickCost), false);
        // Set even if the gauge was too low for a kick, so that the end which follows such a start
        // is still expected.
        m_bRoundKickArmed = true;
        return;
    }
    if (!m_bAlive) return;
    // Each start allows one end. After a refused start m_bRoundKick is false, so the end is
    // accepted but brings no protection.
    if (std::exchange(m_bRoundKickArmed, false)) {
        if (std::exchange(m_bRoundKick, false)) StartSuperModeFor(kProtection);
        return;
    }
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    if (user && user->szUserID.size() <= kLongestId)
        PrintLog(PrintLevel::Information,
                 "[RoundKick] Checking Infinite SuperMode Hack form MSG_CS_REQ_ROUNDKICK, USN = %s", user->szUserID);
    else
        PrintLog(PrintLevel::Information,
                 "[RoundKick] Checking Infinite SuperMode Hack form MSG_CS_REQ_ROUNDKICK, PlayerIndex = %d",
                 tCharacterIndex);
    g_pServer->DropClient(m_hClient);
}

void CPlayerObj::SendRoundKickResult(int amount, bool setUp) {
    GAMEPROTO_SC_RES_ROUNDKICK notice{.m_nPlayer = tCharacterIndex,
                                      .m_fCost = m_fRoundKickCost,
                                      .m_fRange = m_fRoundKickRange,
                                      .m_fAngle = m_fRoundKickAngle,
                                      .m_nWeaponId = static_cast<std::uint16_t>(m_nRoundKickWeapon)};
    // Setting up only tells the cost and the gauge and starts no kick; amount is used in this case
    // alone. Otherwise Kick decides, and the notice gets a gauge only if it succeeds.
    if (setUp) {
        notice.m_fGauge = m_fRoundKickGauge = static_cast<float>(m_Boost.m_nPoints);
        notice.m_fCost = static_cast<float>(amount);
    } else if (Kick(*this)) {
        notice.m_fGauge = m_fRoundKickGauge;
        if (g_bUnlimitedRoundKick) notice.m_fCost = 0;
    }
    // Read after Kick, which has just changed it. A refused kick is sent to everyone too, with
    // this being false.
    notice.m_bRunning = m_bRoundKick;
    g_pServer->SendToAllClients(Pack(MSG_SC_RES_ROUNDKICK, notice), Delivery::Guaranteed);
}

// Points and gauge have to change together, since Kick checks the one and pays with the other.
void CPlayerObj::FillRoundKickGauge() { m_Boost.m_nPoints = 10000, m_fRoundKickGauge = 10000; }
