/*
 * Keeps a racer's boost gauge on the server and tells clients when it fills and when a boost
 * starts or ends. Points go in only between boosts; a full gauge, or the unlimited state, lets a
 * boost start, and the frame update then drains it until it is empty or the client reports the
 * end. One flag says that the boost runs here, another that the client still owes the report of
 * its end, so the second can outlast the first.
 */
#include "modes/arcade/racing/trick_gauge.h"

#include "character/find_character.h"
#include "player/player_obj.h"
#include "protocol/arcade.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kFullGauge = 600;
constexpr int kDrainStep = 10;
constexpr std::uint32_t kDrainInterval = 100;  ///< milliseconds, like the next one
constexpr std::int32_t kLongestBoost = 9000;
constexpr float kBoostSign = 0.2f;  ///< what each honest client sends

void Tell(std::uint8_t player, MessageReader message) {
    if (const HCLIENT client = GetClientOf(GetCharacterInSlot(player))) SendToClient(message, client);
}

}  // namespace

std::string DescribeRacer(std::uint8_t player) {
    const UserInfo* const user = GetPresentUser(player);
    return (user ? "USN = " + std::to_string(user->nUserNumber) + ", " : "") +
           "PlayerIndex = " + std::to_string(player);
}

void CTrickGaugeSystem::Add(int amount, int kind) {
    if (m_bBoosting || !GetCharacterInSlot(m_nPlayer)) return;
    // Only the stored value is capped. At 580, an amount of 50 stores 600, yet the message still
    // says 50.
    m_nValue = std::min(m_nValue + amount, kFullGauge);
    Tell(m_nPlayer, Pack(MSG_SC_RACINGMODE_TRICKGAUGE_ADD,
                         GAMEPROTO_SC_RACINGMODE_TRICKGAUGE_ADD{.m_nAmount = static_cast<std::int16_t>(amount),
                                                                .m_nKind = static_cast<std::uint8_t>(kind)}));
}

void CTrickGaugeSystem::OnBoostStart(MessageReader message) {
    if (m_bBoosting) return;
    if ((!m_bUnlimited && m_nValue < kFullGauge) || message.ReadFloat() != kBoostSign) {
        MessageWriter refusal = Pack(MSG_SC_RACINGMODE_TRICKGAUGE_BOOSTING_START_NACK);
        refusal.WriteBits(static_cast<std::uint32_t>(m_nValue), 16);
        return Tell(m_nPlayer, refusal);
    }
    m_bBoosting = true;
    m_bWatched = !m_bUnlimited;
    m_nBoostStart = m_nDrained = g_pServer->Milliseconds();
    SendToClient(Pack(MSG_SC_RACINGMODE_BOOSTING_NOTIFY,
                      GAMEPROTO_SC_RACINGMODE_BOOSTING_NOTIFY{.m_nPlayer = m_nPlayer, .m_bBoosting = true}),
                 {});
    PrintLog(PrintLevel::Information, "[Racing] BoostStart, %s, Infinite = %d", DescribeRacer(m_nPlayer), m_bUnlimited);
}

void CTrickGaugeSystem::OnBoostEnd() {
    PrintLog(PrintLevel::Information, "[Racing] BoostEnd, %s, Infinite = %d", DescribeRacer(m_nPlayer), m_bUnlimited);
    m_bWatched = false;
    // The flag is passed by value before EndBoost clears it. If the gauge ran dry first, it is
    // false by now and the player gets no second end.
    EndBoost(m_bBoosting);
}

void CTrickGaugeSystem::OnDeath() {
    m_bWatched = false;  // the client has nothing to end any more
    EndBoost(false);
}

void CTrickGaugeSystem::EndBoost(bool tellPlayer) {
    m_bBoosting = false;
    if (tellPlayer) Tell(m_nPlayer, Pack(MSG_SC_RACINGMODE_TRICKGAUGE_BOOSTING_END));
    if (GetCharacterInSlot(m_nPlayer))
        SendToClient(Pack(MSG_SC_RACINGMODE_BOOSTING_NOTIFY,
                          GAMEPROTO_SC_RACINGMODE_BOOSTING_NOTIFY{.m_nPlayer = m_nPlayer, .m_bBoosting = false}),
                     {});
}

void CTrickGaugeSystem::Update() {
    if (m_bWatched) Watch();
    if (m_bBoosting && !m_bUnlimited) Drain();
}

/// The gauge is empty long before. A client that goes on all the same is sent away. While its line is down, the end may
/// be on its way.
void CTrickGaugeSystem::Watch() {
    const auto* const player = dynamic_cast<const CPlayerObj*>(GetCharacterInSlot(m_nPlayer));
    // The time runs to the player's last message, not to now, so silence doesn't count. The signed
    // cast makes a last message from before the boost negative instead of huge.
    if (!player || static_cast<std::int32_t>(player->m_Talk.lastMessage - m_nBoostStart) <= kLongestBoost) return;
    m_bWatched = false;
    if (!player->m_hClient) return;
    g_pServer->DropClient(player->m_hClient);
    PrintLog(PrintLevel::Information, "[Racing] Checking BoostingHack form Update(), %s", DescribeRacer(m_nPlayer));
}

void CTrickGaugeSystem::Drain() {
    // Catches up after a long frame: 250 ms take two steps, 20 points, and the other 50 ms stay
    // for the next call. A full gauge lasts 60 steps, six seconds, well below kLongestBoost.
    for (; g_pServer->Milliseconds() - m_nDrained >= kDrainInterval; m_nDrained += kDrainInterval) {
        m_nValue -= kDrainStep;
        if (m_nValue <= 0) return EndBoost(false);
    }
}

void CTrickGaugeSystem::StartUnlimited(bool argument) {
    // A boost already running goes on and may now outlast kLongestBoost, so the watch has to stop.
    m_bWatched = false;
    m_bUnlimited = true;
    Tell(m_nPlayer, Pack(MSG_SC_RACINGMODE_TRICKGAUGE_INFINITE,
                         GAMEPROTO_SC_RACINGMODE_TRICKGAUGE_INFINITE{.m_bOn = true, .m_bArgument = argument}));
    PrintLog(PrintLevel::Information, "[Racing] BoostStart, %s, Infinite = 1", DescribeRacer(m_nPlayer));
}

void CTrickGaugeSystem::EndUnlimited() {
    // Must come before the flag is cleared. A boost left running would be drained at the next
    // Update for all the time since m_nDrained, unlimited time included.
    if (m_bBoosting) EndBoost(true);
    m_bUnlimited = false;
    Tell(m_nPlayer, Pack(MSG_SC_RACINGMODE_TRICKGAUGE_INFINITE, GAMEPROTO_SC_RACINGMODE_TRICKGAUGE_INFINITE{}));
    PrintLog(PrintLevel::Information, "[Racing] BoostEnd, %s, Infinite = 1", DescribeRacer(m_nPlayer));
}
