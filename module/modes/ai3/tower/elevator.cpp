/*
 * Takes the lift's calls without moving it or telling a client: the floor index stays as it is,
 * and IsElevatorMoving gives false.
 */
#include "modes/ai3/tower/elevator.h"

void AI3RiveRarivElevatorSystem::AnnounceToAll() {}
void AI3RiveRarivElevatorSystem::SyncClient(HCLIENT client) {}
void AI3RiveRarivElevatorSystem::Update(float seconds) {}
void AI3RiveRarivElevatorSystem::DescendToNextFloor() {}
void AI3RiveRarivElevatorSystem::ReturnToTop() {}
bool AI3RiveRarivElevatorSystem::IsElevatorMoving() const { return false; }
