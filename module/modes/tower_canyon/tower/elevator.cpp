/*
 * Runs the tower's lift in two layers: this system orders a ride, tells the clients, waits, and
 * then hands a state and a target to the cabin, which moves itself until it is at rest. The floor
 * number changes as soon as a ride is ordered, so during the ride it names the goal. The parts of
 * the level register first and are looked up by handle or index for each use.
 */
#include "modes/tower_canyon/tower/elevator.h"

#include "modes/tower_canyon/tower/elevator_parts.h"
#include "protocol/message_class.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"

namespace {

constexpr int kBottom = 2;  // floor

/// What clients hear of a ride, beside the states of the cabin.
enum Announcement : int {
    // These travel in the same message as AI3RiveRarivElevator::State, so the two sets must not
    // overlap: 1, 3, 6, 10 and 11 here, 0, 2, 4, 5, 7, 8 and 9 there.
    kLeavesForFloor = 1,
    kLeavesForBottom = 3,
    kLeavesForTop = 6,
    kStandsAtFloor = 10,
    kIsPastLastFloor = 11,
};

void Announce(Announcement what, const LTVector& position, int floor, HCLIENT client) {
    MessageWriter notice = Pack(MSG_SC_AI3RIVERARIV_ELEVATOR_CHANGE_STATE);
    notice.WriteBits(what, 32);
    notice.WritePosition(position);
    // The cabin's SendStateChange has its arrival kind in this place, so the layouts must stay
    // alike.
    notice.WriteBits(static_cast<std::uint32_t>(floor), 32);
    SendToClient(notice, client);
}

}  // namespace

// --- What the level has

void AI3RiveRarivElevatorSystem::Register(HOBJECT part) {
    const BaseClass* const object = g_pServer->ObjectOf(part);
    if (dynamic_cast<const AI3RiveRarivElevator*>(object)) m_hCabin = part;
    if (const auto* const hook = dynamic_cast<const AI3RiveRarivElevatorHook*>(object))
        m_Hooks[hook->GetIndex()] = part;
    if (const auto* const door = dynamic_cast<const AI3RiveRarivElevatorDoor*>(object))
        m_Doors[door->GetIndex()] = part;
}

AI3RiveRarivElevator* AI3RiveRarivElevatorSystem::FindCabin() const {
    return FindObject<AI3RiveRarivElevator>(m_hCabin);
}

std::optional<LTVector> AI3RiveRarivElevatorSystem::FindStop(int floor) const {
    const auto hook = m_Hooks.find(floor);
    LTVector position;
    if (hook == m_Hooks.end() || !g_pServer->GetPosition(hook->second, position)) return {};
    return position;
}

void AI3RiveRarivElevatorSystem::BeginMatch() {
    // Resets just the LiftRide part. The handles of cabin, stops and doors belong to the level and
    // are kept.
    static_cast<LiftRide&>(*this) = {};
    if (AI3RiveRarivElevator* const cabin = FindCabin()) cabin->BeginMatch();
}

// --- Rides

void AI3RiveRarivElevatorSystem::Begin(Phase phase) {
    m_ePhase = phase;
    m_fElapsed = 0;
}

void AI3RiveRarivElevatorSystem::DescendToNextFloor() {
    // From floor 1 this looks for stop 2. Without that stop nothing changes, so the number can't
    // run past the last stop.
    const std::optional<LTVector> stop = FindStop(m_nFloorIndex + 1);
    if (!FindCabin() || !stop) return;
    ++m_nFloorIndex;
    Begin(kLeaving);
    Announce(m_nFloorIndex == kBottom ? kLeavesForBottom : kLeavesForFloor, *stop, m_nFloorIndex, {});
}

void AI3RiveRarivElevatorSystem::ReturnToTop() {
    Begin(kLeavingForTop);
    // Sent before the number is cleared, so that it still carries the floor being left.
    Announce(kLeavesForTop, {}, m_nFloorIndex, {});
    m_nFloorIndex = 0;
}

void AI3RiveRarivElevatorSystem::Update(float seconds) {
    constexpr float kLeaveTime = 1, kLeaveTimeForTop = 4;
    AI3RiveRarivElevator* const cabin = FindCabin();
    if (!cabin || m_ePhase == kIdle) return;
    // The phase stays here after arrival; Ride then returns at once, until the next order.
    if (m_ePhase == kRiding) return cabin->Ride(seconds);
    const bool isForTop = m_ePhase == kLeavingForTop;
    m_fElapsed += seconds;
    if (m_fElapsed < (isForTop ? kLeaveTimeForTop : kLeaveTime)) return;
    Begin(kRiding);
    using Cabin = AI3RiveRarivElevator;
    // On the way to the top the number is already 0, so the same lookup gives the top stop.
    if (const std::optional<LTVector> stop = FindStop(m_nFloorIndex))
        cabin->SetState(isForTop                   ? Cabin::kReturning
                        : m_nFloorIndex == kBottom ? Cabin::kGoingToBottom
                                                   : Cabin::kGoingDown,
                        *stop);
}

bool AI3RiveRarivElevatorSystem::IsElevatorMoving() const {
    // False while a ride still waits to leave, since the cabin gets its state after the wait.
    const AI3RiveRarivElevator* const cabin = FindCabin();
    return cabin && !cabin->IsAtRest();
}

// --- What the clients see of it

void AI3RiveRarivElevatorSystem::SendDoors(HCLIENT client, float lowered) const {
    for (const auto& [index, handle] : m_Doors)
        if (const auto* const door = FindObject<AI3RiveRarivElevatorDoor>(handle)) door->SendCreate(client, lowered);
}

void AI3RiveRarivElevatorSystem::AnnounceToAll() const {
    if (const AI3RiveRarivElevator* const cabin = FindCabin()) cabin->SendCreate({});
    // Zero fits a cabin at the top, where BeginMatch puts it.
    SendDoors({}, 0);
}

/// The doors ride with the cabin.
void AI3RiveRarivElevatorSystem::SyncClient(HCLIENT client) const {
    if (const AI3RiveRarivElevator* const cabin = FindCabin()) cabin->SendCreate(client);
    const LTVector stop = FindStop(m_nFloorIndex).value_or(LTVector{});
    // With the top stop at 3000 and this one at 1000, the doors are sent 2000 below their place in
    // the level.
    SendDoors(client, m_nFloorIndex == 0 ? 0 : FindStop(0).value_or(LTVector{}).y - stop.y);
    if (m_nFloorIndex != 0) Announce(kStandsAtFloor, stop, m_nFloorIndex, client);
    if (IsHardFloorNow()) Announce(kIsPastLastFloor, stop, m_nFloorIndex, client);
}
