/*
 * Moves a barrier towards lower z and hides it once it has passed the end of its lane. Launch sets
 * the course and draws a kind at random, OnUpdate renews the velocity and asks for the next
 * update, and OnAnnounced tells clients the kind.
 */
#include "modes/kings/objects/laser_trap.h"

#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

REGISTER_CLASS(CKingsServerObjectLaserTrap);

namespace {

constexpr float kUpdateInterval = 0.1f;  // seconds
constexpr int kTrapKinds = 9;

}  // namespace

// Must come before the announcement, which carries the kind drawn here.
void CKingsServerObjectLaserTrap::Launch(const LTVector& start, const LTVector& end, float speed) {
    m_fSpeed = speed;
    m_vLaneEnd = end;
    m_nTrapKind = static_cast<std::uint8_t>(GetRandomInt(1, kTrapKinds));
    SetPosition(start);
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

/// Behind the end of the lane nobody sees it any more.
void CKingsServerObjectLaserTrap::OnUpdate() {
    g_pPhysics->SetVelocity(m_hObject, {0, 0, -m_fSpeed});
    // Only z counts: with the end at -500 the barrier still shows at -499 and is hidden at -501.
    // It stays handed out until the manager takes it back.
    if (GetPosition().z < m_vLaneEnd.z) g_pCommon->SetFlags(m_hObject, FlagWord::Main, 0, kFlagVisible);
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void CKingsServerObjectLaserTrap::OnAnnounced(HCLIENT client) {
    MessageWriter message = Pack(MSG_SC_KINGS_CREATE_LASERTRAP);
    message.WriteBits(static_cast<std::uint32_t>(m_nObjectId), 32);
    message.WriteBits(m_nTrapKind, 8);
    message.WriteObject(m_hObject);
    SendToClient(message, client);
}
