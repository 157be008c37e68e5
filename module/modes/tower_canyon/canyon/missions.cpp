/*
 * Keeps the state of each mission and tells the clients when it changes. The scripts' records go
 * into a map by mission type, so LoadMissions has to run before anything else finds a mission.
 * Stage changes, the clock and callers from outside all go through ChangeMissionState, which
 * guards decided missions and sends the news. UpdateMissions drives the missions that depend on
 * time: it counts down running ones and starts those that wait for their delay.
 */
#include "modes/tower_canyon/canyon/missions.h"

#include "modes/aimode/ride_tower.h"
#include "protocol/message_class.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/numbers.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// How a mission ends, or begins, by itself.
enum TimeEndType : int { kFailsAtStageEnd = 2, kClearedByTime = 3, kFailsByTime = 4, kBeginsByTime = 5 };

void SendMissionState(const AiMissionInfo& mission, float value, HCLIENT client) {
    MessageWriter notice = Pack(MSG_SC_UPDATE_AI_MISSION_STATE);
    notice.WriteBits(static_cast<std::uint32_t>(mission.m_nState), 8);
    notice.WriteBits(static_cast<std::uint32_t>(mission.m_iType), 8);
    notice.WriteBits(static_cast<std::uint32_t>(TruncateToInt32(value)), 32);
    // Tells a client whether the message is meant for him alone, as when he gets the present
    // states, or for all.
    notice.WriteBits(!!client, 1);
    notice.WriteBits(mission.m_iSubType != 0, 1);
    SendToClient(notice, client);
}

// Earlier stages count as well, so a mission that was passed over can still begin later. A
// negative start index keeps a mission from beginning with any stage.
bool BeginsBefore(const AiMissionInfo& mission, int stage) {
    return mission.m_iStartIndex >= 0 && mission.m_iStartIndex <= stage && mission.m_iTimeEndType != kBeginsByTime;
}

}  // namespace

void CAI3DezivIdovurMissionMgr::LoadMissions() {
    AiMissionInfoScriptArray missions;
    CallScriptMemberFunction("AI3DezivIdovur", "GetAiMissionData", missions);
    m_Missions.clear();
    for (const AiMissionInfo& mission : missions)
        if (!m_Missions.emplace(mission.m_iType, mission).second)
            PrintLog(PrintLevel::Error, "DezivIdovur: mission %d is there twice", mission.m_iType);
}

// The pointer leads into the map, so it doesn't outlive the next LoadMissions.
const AiMissionInfo* CAI3DezivIdovurMissionMgr::GetMission(int id) const {
    const auto found = m_Missions.find(id);
    return found != m_Missions.end() ? &found->second : nullptr;
}

int CAI3DezivIdovurMissionMgr::GetMissionState(int id) const {
    const AiMissionInfo* const mission = GetMission(id);
    return mission ? mission->m_nState : int{kMissionNotBegun};
}

bool CAI3DezivIdovurMissionMgr::EndsByTime(int id) const {
    const AiMissionInfo* const mission = GetMission(id);
    return mission && mission->m_nState == kMissionRunning &&
           IsOneOf(mission->m_iTimeEndType, kClearedByTime, kFailsByTime);
}

const AiMissionInfo* CAI3DezivIdovurMissionMgr::FindMission(int endStage) const {
    // The map is sorted by type, so of several matches the lowest type is found.
    const auto found = std::ranges::find_if(m_Missions, [=](const auto& entry) {
        return entry.second.m_iEndIndex == endStage && entry.second.m_iSubType != 0;
    });
    return found != m_Missions.end() ? &found->second : nullptr;
}

bool CAI3DezivIdovurMissionMgr::ChangeMissionState(int id, int state, float value) {
    const auto found = m_Missions.find(id);
    if (found == m_Missions.end()) return false;
    AiMissionInfo& mission = found->second;
    if (IsOneOf(mission.m_nState, kMissionFailed, kMissionCleared)) return false;
    const bool isNew = std::exchange(mission.m_nState, state) != state;
    // The same state is sent again only with a time. A running mission set to running with 30
    // sends 30, but with 0 sends nothing and gives false. A real change always sends 0 as its
    // time.
    if (!isNew && value <= 0) return false;
    SendMissionState(mission, isNew ? 0 : value, {});
    return true;
}

void CAI3DezivIdovurMissionMgr::StartMissions(int stage) {
    for (const auto& [id, mission] : m_Missions)
        if (BeginsBefore(mission, stage) && !IsOneOf(id, kMissionTriggered, kMissionRideTowers))
            ChangeMissionState(id, kMissionRunning);
}

// Also decides missions that never began, as only failed and cleared ones are refused. Those that
// should have ended in earlier stages are caught here, too.
void CAI3DezivIdovurMissionMgr::EndMissions(int stage) {
    for (const auto& [id, mission] : m_Missions)
        if (mission.m_iEndIndex >= 0 && mission.m_iEndIndex <= stage)
            ChangeMissionState(id, mission.m_iTimeEndType == kFailsAtStageEnd ? kMissionFailed : kMissionCleared);
}

void CAI3DezivIdovurMissionMgr::SendMissionStatesTo(HCLIENT client) const {
    for (const auto& [id, mission] : m_Missions)
        if (BeginsBefore(mission, GetRoomInfo()->nAILevel - 2))
            SendMissionState(mission, std::max(mission.m_fMissionTime, 0.0f), client);
}

void CAI3DezivIdovurMissionMgr::UpdateMissions(float seconds) {
    for (auto& [id, mission] : m_Missions) {
        if (mission.m_nState == kMissionRunning)
            UpdateRunning(mission, seconds);
        else if (mission.m_iTimeEndType == kBeginsByTime && mission.m_iStartIndex == GetRoomInfo()->nAILevel - 2)
            UpdateWaiting(mission, seconds);
    }
}

void CAI3DezivIdovurMissionMgr::UpdateRunning(AiMissionInfo& mission, float seconds) {
    mission.m_fElapsed += seconds;
    if (!IsOneOf(mission.m_iTimeEndType, kClearedByTime, kFailsByTime)) return;
    if (mission.m_fMissionTime > 0) mission.m_fMissionTime -= seconds;
    // A mission without any time is decided by its first update here.
    if (!(mission.m_fMissionTime > 0)) {
        ChangeMissionState(mission.m_iType, mission.m_iTimeEndType == kFailsByTime ? kMissionFailed : kMissionCleared);
        return;
    }
    const int left = TruncateToInt32(mission.m_fMissionTime);
    // Sends each whole second once: 10.4 sends 10, 10.1 sends nothing, 9.9 sends 9. Below one
    // second nothing more goes out until the decision.
    if (left < 1 || std::exchange(mission.m_nLastSeconds, left) == left) return;
    ChangeMissionState(mission.m_iType, kMissionRunning, static_cast<float>(left));
}

// Here m_fMissionTime is the delay before the beginning. Once the mission runs, its time can't end
// it, because UpdateRunning decides only the two kinds that end by time.
void CAI3DezivIdovurMissionMgr::UpdateWaiting(AiMissionInfo& mission, float seconds) {
    if (mission.m_fMissionTime > 0) mission.m_fMissionTime -= seconds;
    if (mission.m_fMissionTime > 0) return;
    ChangeMissionState(mission.m_iType, kMissionRunning);
    if (mission.m_iType == kMissionRideTowers) ChargeIdleRideTowers();
}
