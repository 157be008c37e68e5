/*
 * Moves the cabin of the lift and reports cabin, stops and doors to the rule once the level's
 * objects exist. SetState starts a ride and fixes who is carried, Ride then shifts the height step
 * by step, and Arrive ends each stage with an exact height and a message. The return to the top
 * passes through two short extra states before the cabin is at rest. Stops and doors hold just
 * what the level gives them.
 */
#include "modes/tower_canyon/tower/elevator_parts.h"

#include "player/player_obj.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <cmath>

namespace {

constexpr float kSpeed = 1000;  // cm a second
constexpr float kReturnSpeed = 6 * kSpeed;

// These names must match those read in OnPrecreate.
constexpr PropertyDef kHookProperties[] = {LongInt("Index", -1)};

constexpr PropertyDef kDoorProperties[] = {
    LongInt("Index", -1),
    Real("MaxOpenSliding", 100),
    Real("AutoOpendTime", 0.0333f),  // for the clients
    Vector("SlidingVelocity"),
};

void SendShake(float strength, float seconds) {
    MessageWriter notice = Pack(MSG_SC_AI3RIVERARIV_ELEVATOR_SHAKE);
    notice.WriteFloat(strength);
    notice.WriteFloat(seconds);
    SendToClient(notice, {});
}

}  // namespace

REGISTER_CLASS(AI3RiveRarivElevator);
REGISTER_CLASS(AI3RiveRarivElevatorHook, kHookProperties);
REGISTER_CLASS(AI3RiveRarivElevatorDoor, kDoorProperties);

// --- The cabin

void AI3RiveRarivElevator::OnAllObjectsCreated() {
    // Taken before any ride, because BeginMatch puts the cabin back here.
    m_vHome = GetPosition();
    TellRule(Pack(kObjectMessageLift), m_hObject);
    MessageWriter notice = Pack(MSG_SC_AI3RIVERARIV_ELEVATOR_CHANGE_POS);
    notice.WritePosition(m_vHome);
    SendToClient(notice, {});
}

std::uint32_t AI3RiveRarivElevator::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // Read from a copy, so that the base class still finds the message at its start.
    MessageReader body = message;
    if (body.ReadBits(32) == kObjectMessageLift) SetState(static_cast<int>(body.ReadBits(32)), m_vTarget);
    return BaseClass::ObjectMessageFn(sender, message);
}

void AI3RiveRarivElevator::BeginMatch() {
    m_nState = kAtRest;
    m_nArrivalKind = 0;
    // Nothing is sent here; the clients learn the place from SendCreate.
    g_pServer->SetPosition(m_hObject, m_vHome);
}

void AI3RiveRarivElevator::SetState(int state, const LTVector& target) {
    m_nState = state;
    // Must be set before the passengers are gathered, as their way is measured to this target.
    m_vTarget = target;
    SendStateChange();
    if (IsOneOf(state, kGoingDown, kGoingToBottom, kGoingUp, kReturning))
        CarryPassengers(state == kReturning ? kReturnSpeed : kSpeed);
}

/// Whoever is inside goes along with it.
void AI3RiveRarivElevator::CarryPassengers(float speed) const {
    constexpr float kAside = 800, kAbove = 400;  // cm
    const LTVector start = GetPosition();
    // The time follows from the height alone: 3000 cm take 3 seconds down at 1000, and half a
    // second back up at 6000.
    const float way = std::abs(m_vTarget.y - start.y);
    ForEachPerson<CPlayerObj>(IsInWorld, [&](CPlayerObj& player) {
        const LTVector place = player.GetPosition();
        // Checked once, at departure, in a cylinder around the cabin. Whoever steps in later isn't
        // part of this carry.
        if (!player.IsAlive() || HorizontalDistance(place, start) > kAside || std::abs(place.y - start.y) > kAbove)
            return;
        // The path keeps x and z of the start, just as Ride changes nothing but the height.
        BeginCarry(player, {.m_Points = {start, {start.x, m_vTarget.y, start.z}}, .m_fAside = kAside}, way / speed);
    });
}

void AI3RiveRarivElevator::SendStateChange() {
    MessageWriter notice = Pack(MSG_SC_AI3RIVERARIV_ELEVATOR_CHANGE_STATE);
    notice.WriteBits(static_cast<std::uint32_t>(m_nState), 32);
    notice.WritePosition(m_vTarget);
    // Changes only when a descent ends, so a return to the top still sends the kind of the descent
    // before it.
    notice.WriteBits(static_cast<std::uint32_t>(m_nArrivalKind), 32);
    SendToClient(notice, {});
    // Each announced state counts its time from zero; the pause at the top relies on it.
    m_fElapsed = 0;
}

void AI3RiveRarivElevator::SendCreate(HCLIENT client) const {
    MessageWriter notice = Pack(MSG_SC_AI3RIVERARIV_ELEVATOR_CREATE);
    // A single client that comes during a ride gets the place where the ride ends. A message to
    // all gives the present place.
    notice.WritePosition(IsAtRest() || !client ? GetPosition() : m_vTarget);
    SendToClient(notice, client);
}

void AI3RiveRarivElevator::Arrive(int state, LTVector& position) {
    // Takes back the overshoot: from 40 cm above the target, a step of 100 would end 60 below it.
    // The caller's position is changed, and Ride writes it to the object.
    position.y = m_vTarget.y;
    m_nState = state;
    SendStateChange();
}

void AI3RiveRarivElevator::Ride(float seconds) {
    constexpr float kPauseAtTop = 0.5f;  // seconds
    if (IsAtRest()) return;
    m_fElapsed += seconds;
    LTVector position = GetPosition();
    switch (m_nState) {
        case kGoingDown:
        case kGoingToBottom:
            position.y -= kSpeed * seconds;
            if (position.y > m_vTarget.y) break;
            // Set before Arrive, which overwrites the state that is asked here and sends the kind.
            m_nArrivalKind = m_nState == kGoingDown ? 1 : 2;
            Arrive(kAtRest, position);
            SendShake(1, 0.5f);
            break;
        case kGoingUp:
            position.y += kSpeed * seconds;
            if (position.y >= m_vTarget.y) Arrive(kAtRest, position);
            break;
        case kReturning:
            position.y += kReturnSpeed * seconds;
            if (position.y < m_vTarget.y) break;
            Arrive(kBackAtTop, position);
            SendShake(3, 2);
            break;
        case kBackAtTop:
            // Arrive has cleared the elapsed time on reaching the top, so the pause counts from
            // there.
            if (m_fElapsed > kPauseAtTop) Arrive(kDoorsOpen, position);
            break;
        // Lasts until the next Ride. Up to then the cabin doesn't count as at rest, which keeps
        // the rule's respawns waiting.
        case kDoorsOpen: Arrive(kAtRest, position); break;
        default: break;
    }
    g_pServer->SetPosition(m_hObject, position);
}

// --- Its stops and doors

void AI3RiveRarivElevatorHook::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    // An object that isn't from the level keeps the index -1.
    if (isFromLevel) info.Read("Index", m_nIndex);
}

void AI3RiveRarivElevatorHook::OnAllObjectsCreated() { TellRule(Pack(kObjectMessageLiftHook), m_hObject); }

void AI3RiveRarivElevatorDoor::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    if (!isFromLevel) return;
    info.Read("Index", m_nIndex);
    info.Read("MaxOpenSliding", m_fMaxOpenSliding);
    info.Read("SlidingVelocity", m_vSlidingVelocity);
}

void AI3RiveRarivElevatorDoor::OnAllObjectsCreated() { TellRule(Pack(kObjectMessageLiftDoor), m_hObject); }

void AI3RiveRarivElevatorDoor::SendCreate(HCLIENT client, float lowered) const {
    MessageWriter notice = Pack(MSG_SC_AI3RIVERARIV_ELEVATORDOOR_CREATE);
    notice.WriteBits(static_cast<std::uint32_t>(m_nIndex), 32);
    notice.WritePosition(GetPosition() - LTVector{0, lowered, 0});
    notice.WriteRotation(GetRotation());
    // The velocity is split for the clients: {0, 0, 200} goes out as the direction {0, 0, 1} and,
    // after the sliding distance, the speed 200.
    notice.WriteDirection(Normalized(m_vSlidingVelocity));
    notice.WriteFloat(m_fMaxOpenSliding);
    notice.WriteFloat(VectorLength(m_vSlidingVelocity));
    SendToClient(notice, client);
}
