/*
 * Finds four doors by name, remembers where they stand closed, and moves them in pairs from there.
 */
#include "modes/defence/level/stage_doors.h"

#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

void AI2StageDoorManager::FindDoors() {
    constexpr const char* kNames[] = {"1stLeftDoor", "1stRightDoor", "2ndLeftDoor", "2ndRightDoor"};
    for (std::size_t i = 0; i < m_Info.m_Doors.size(); ++i) {
        auto& [object, closed] = m_Info.m_Doors[i];
        const HOBJECT door = FindFirstObject(kNames[i]);
        // A door already known keeps its stored place; a new object under that name has its place
        // read afresh.
        if (!door || door == object) continue;
        object = door;
        g_pServer->GetPosition(object, closed);
    }
}

void AI2StageDoorManager::Place(int openPair) const {
    constexpr float kWay = 500;
    for (int i = 0; i < static_cast<int>(m_Info.m_Doors.size()); ++i) {
        const auto& [object, closed] = m_Info.m_Doors[i];
        // With openPair 1, doors 2 and 3 go to -500 and +500 along x, while 0 and 1 return to
        // their closed places.
        const float way = i / 2 != openPair ? 0 : i % 2 == 0 ? -kWay : kWay;
        if (object) g_pServer->SetPosition(object, closed + LTVector{way, 0, 0});
    }
}

void AI2StageDoorManager::SendDoorInfo(HCLIENT client) {
    SendToClient(Pack(MSG_SC_AI2MODESHIPYARD_STAGEDOORINFO, m_Info), client);
}
