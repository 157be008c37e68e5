/*
 * Passes news of a hunter box on to the player's client and starts his speed boost. The boost runs
 * on the state and timer in m_Boost, which his skills use too. StartSpeedBoost therefore notes
 * when its own run began, and HasSpeedBoost compares that with the timer.
 */
#include "modes/defence/station_hard/player.h"

#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/senders.h"
#include "shell/utils.h"

REGISTER_CLASS(CAI2PlayerController_BrokenStationHard);

std::uint32_t CAI2PlayerController_BrokenStationHard::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // The type and the body are read from a copy, so that the base class gets the message unread,
    // whether or not it was a hunter box.
    MessageReader body = message;
    if (body.ReadBits(32) == kObjectMessageHunterBoxItem && m_hClient) {
        const auto found = Unpack<HunterBoxItemMessage>(body);
        MessageWriter notice = Pack(MSG_SC_AI2MODE_ADD_HUNTERBOX_FARMINGITEM);
        notice.WriteBits(found.m_nItem, 16);
        notice.WriteBits(static_cast<std::uint32_t>(found.m_nValue), 32);
        SendToClient(notice, m_hClient);
    }
    return CAI2PlayerController::ObjectMessageFn(sender, message);
}

void CAI2PlayerController_BrokenStationHard::StartSpeedBoost(float seconds) {
    const std::uint32_t duration = ToMilliseconds(seconds);
    // A time that comes to zero milliseconds starts nothing and leaves a running boost alone.
    if (duration == 0) return;
    m_Boost.m_bActive = true;
    m_Boost.m_Timer.Start(duration);
    // Must follow Start, which sets the value. A later start by a skill changes it, and
    // HasSpeedBoost then turns false.
    m_nSpeedBoostStart = m_Boost.m_Timer.m_nStart;
}
