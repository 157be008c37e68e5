// The missions of a match in the canyon. Each begins and ends with a stage, or after a time.
#pragma once

#include "engine/types.h"
#include "script/ai_mode_records.h"

#include <map>

enum AIMissionState : int { kMissionNotBegun = 0, kMissionRunning = 1, kMissionFailed = 2, kMissionCleared = 3 };

class CAI3DezivIdovurMissionMgr {
public:
    void LoadMissions();  ///< from the scripts
    int GetMissionState(int id) const;
    void ChangeMissionState(int id, int state, float value);  ///< only of one that isn't decided yet; all hear of it
    void SendMissionStatesTo(HCLIENT client);
    void UpdateMissions(float seconds);

private:
    std::map<int, AiMissionInfo> m_Missions;
};
