// What the clients hear of a soldier. They move him themselves between two messages.

#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_ai.h"
#include "protocol/ai.h"
#include "shell/senders.h"

#include <utility>

namespace {

// Packs and sends what the clients are told about a soldier. PackNotice starts a message with its
// number and his index in 32 bits, and the senders add their fields in the order in which the
// clients have to read them. Positions, rotations and stops go out unreliably.
// SendPositionVelocity also remembers what it was last given, and SendForcePosition sends that
// place again.
MessageWriter PackNotice(MessageNumber number, const AIServerObject_Wave& soldier) {
    MessageWriter message = Pack(number);
    message.WriteBits(static_cast<std::uint32_t>(soldier.GetAIIndex()), 32);
    return message;
}

}  // namespace

void AIServerObject_Wave::FillAdd(GAMEPROTO_SC_WAVE_AI_ADD& message) const {
    const WaveSquadAI* const squad = GetSquad();
    message.m_nTeam = static_cast<std::uint8_t>(m_nTeam);
    message.m_bUpgraded = IsSuper();
    message.m_bCountsPlayerKills = m_bCountPlayerKills;
    // Without a squad the number is 0.
    message.m_nSquadValue = static_cast<std::uint8_t>(squad ? squad->m_nSquadNumber : 0);
    message.m_nCreationValue = static_cast<std::uint16_t>(m_nCreateValue);
}

void AIServerObject_Wave::SendForcePosition(HCLIENT client) const {
    MessageWriter message = PackNotice(MSG_SC_WAVE_AI_FORCE_POS, *this);
    // The place last handed to SendPositionVelocity, which may be older than his present one.
    message.WriteDirection(m_vSentPosition);
    SendToClient(message, client, Delivery::Unreliable);
}

void AIServerObject_Wave::SendStun() const { SendToClient(PackNotice(MSG_SC_AI_STUN, *this), {}); }

void AIServerObject_Wave::SendAttackEnd() const { SendToClient(PackNotice(MSG_SC_AI_ATTACK_END, *this), {}); }

void AIServerObject_Wave::SendChangeState(WaveAIAction action) {
    // The new action is stored in any case; an unchanged one isn't sent again.
    if (std::exchange(m_nSentAction, action) == action) return;
    MessageWriter message = PackNotice(MSG_SC_AI_CHANGESTATE, *this);
    message.WriteBits(action, 8);
    SendToClient(message, {});
}

void AIServerObject_Wave::SendRotation(const LTVector& direction) const {
    MessageWriter message = PackNotice(MSG_SC_WAVE_AI_ROTATION, *this);
    message.WriteDirection(direction);
    SendToClient(message, {}, Delivery::Unreliable);
}

/// While it stands still, they hear of it once.
void AIServerObject_Wave::SendPositionVelocity(const LTVector& position, const LTVector& velocity) {
    // Flips with each call, so a walking soldier is reported in every second one.
    const bool isDue = std::exchange(m_bPositionDue, !m_bPositionDue);
    // Compared with the last call, even if that one sent nothing.
    const bool stands = position == m_vSentPosition && velocity == m_vSentVelocity;
    // True in the first call that finds him still, due or not, so his final place goes out at
    // once. Further still calls send nothing, and the first change clears m_bStopSent for the next
    // halt.
    const bool stops = stands && !m_bStopSent;
    m_bStopSent = stands;
    m_vSentPosition = position;
    m_vSentVelocity = velocity;
    if (stops || (isDue && !stands))
        SendToClient(Pack(MSG_SC_WAVE_AI_POSVEL,
                          GAMEPROTO_SC_WAVE_AI_POSVEL{
                              .m_nAIIndex = m_nAIIndex, .m_vPosition = position, .m_vVelocity = velocity}),
                     {}, Delivery::Unreliable);
    if (stops) SendToClient(PackNotice(MSG_SC_WAVE_AI_MOVESTOP, *this), {}, Delivery::Unreliable);
}
