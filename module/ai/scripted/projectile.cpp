/*
 * Plans a thrown thing's flight once, tells the clients, and then merely counts time until it
 * hurts what is around the target. OnPrecreate takes the launch data, OnAllObjectsCreated works
 * out way and duration from it, and OnUpdate drives Advance until Arrive deals the damage and
 * removes the object. The order matters, since the create message carries the finished way and
 * flight time.
 */
#include "ai/scripted/projectile.h"

#include "character/damage.h"
#include "nav/flight.h"
#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <cmath>

REGISTER_CLASS(Wind_Projectile);

namespace {

constexpr float kUpdateInterval = 0.1f;

}  // namespace

Wind_Projectile::Wind_Projectile() = default;
Wind_Projectile::~Wind_Projectile() = default;

void Wind_Projectile::OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) {
    info.objectType = ObjectType::Plain;
    info.flags = kFlagVisible;
    info.modelFile = m_strModel;
    m_vStart = info.position;
    // A copy, so the creator's data need not outlive the call. Without any, damage and radius stay
    // 0.
    if (info.userData) m_Launch = *static_cast<const ProjectileLaunch*>(info.userData);
}

void Wind_Projectile::OnUpdate() {
    const float seconds = g_pServer->FrameTime(m_hObject);
    // Set before Advance, because that may remove the object; afterwards it would undo the 0 that
    // Remove sets.
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    Advance(seconds);
}

void Wind_Projectile::OnAllObjectsCreated() {
    m_vEnd = m_bFallsToGround ? FindGroundBelow(m_Launch.target) : m_Launch.target;
    m_vControlPoint = m_vStart + (m_vEnd - m_vStart) * 0.5f;
    // Lifts the middle by the tangent times half the distance: at 45 degrees over 1000 cm that is
    // 500 cm.
    m_vControlPoint.y += std::tan(InRadians(m_Launch.angle)) * VectorDistance(m_vControlPoint, m_vStart);
    m_Path.m_eMode = SplinePath::Hermite;
    m_Path.Build({m_vStart, m_vControlPoint, m_vEnd}, true, false);
    // Taken along the straight line with angle 0, so the launch angle bends the drawn way without
    // changing the time.
    m_fFlightTime = CalcFlightTime(VectorDistance(m_vStart, m_vEnd), m_Launch.speed, 0);
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    SendCreateMessage();
}

void Wind_Projectile::Advance(float seconds) {
    m_fElapsed += seconds;
    // A flight time of 0 arrives at the first update, which also keeps the division below from
    // dividing by zero.
    if (m_fElapsed > m_fFlightTime || m_fFlightTime == 0) return Arrive();
    m_fProgress = m_fElapsed / m_fFlightTime;
}

void Wind_Projectile::Arrive() {
    for (const HOBJECT object : g_pServer->ObjectsInSphere(m_Launch.target, m_Launch.radius, m_nSearchFilter))
        DamageTarget(object);
    if (g_pServer->ObjectOf(m_hObject)) Remove();  // a hit may have ended the match
}

void Wind_Projectile::Remove() {
    SendDestroyMessage();
    g_pServer->SetNextUpdate(m_hObject, 0);
    g_pServer->RemoveObject(m_hObject);
}

void Wind_Projectile::DamageTarget(HOBJECT object) {
    if (!g_pServer->ObjectOf(object)) return;  // one before it may have ended the round
    DamageStruct{.m_fDamageAmount = m_Launch.damage}.Send(m_hObject, object);
}

void Wind_Projectile::SendCreateMessage() {
    MessageWriter message = Pack(MSG_SC_GAMEOBJECT_CREATE);
    message.WriteBits(m_nObjectKind, 16);
    message.WriteObject(m_hObject);
    if (m_bHasReservedWord) message.WriteBits(0, 32);
    message.WriteFloat(m_fFlightTime);
    message.WriteFloat(m_fProgress);
    if (m_bTellsAngle) message.WriteFloat(m_Launch.angle);
    for (const LTVector& point : {m_vStart, m_vControlPoint, m_vEnd}) message.WritePosition(point);
    // What a derived kind adds goes behind the three points, so the common fields keep their
    // places.
    AddToCreateMessage(message);
    SetCreationMessage(message);
}

void Wind_Projectile::SendDestroyMessage() const {
    MessageWriter message = Pack(m_nDestroyNotice);
    message.WriteObject(m_hObject);
    SendToClient(message, {});
}
