// The missions of a match in the canyon. Each begins and ends with a stage, or after a time.
#pragma once

#include "engine/types.h"
#include "script/ai_mode_records.h"

#include <map>
#include <vector>

enum AIMissionState : int { kMissionNotBegun = 0, kMissionRunning = 1, kMissionFailed = 2, kMissionCleared = 3 };

/// Those that the canyon itself knows.
enum AIMission : int {
    kMissionFirstCores = 1,   ///< one of them has to stand to the end
    kMissionCoresHealth = 2,  ///< all together they keep most of their health
    kMissionSecondCores = 3,  ///< each of them has to stand to the end
    kMissionNoBlast = 4,      ///< fails when an explosive of the boss goes off
    kMissionTriggered = 6,    ///< neither this nor the next one begins with a stage
    kMissionRideTowers = 7,   ///< makes them whole
};

/// `AiMissionInfo::m_iStartIndex` and `m_iEndIndex` number the stages from 0 and 1 on.
class CAI3DezivIdovurMissionMgr {
public:
    void LoadMissions();  ///< from the scripts, in place of those that it has

    const AiMissionInfo* GetMission(int id) const;  ///< null for an unknown one
    int GetMissionState(int id) const;
    bool IsMissionCleared(int id) const { return GetMissionState(id) == kMissionCleared; }
    bool EndsByTime(int id) const;                         ///< it runs, and its time will decide it
    const AiMissionInfo* FindMission(int endStage) const;  ///< the main one that is decided there; null for none

    /// Only of one that isn't decided yet; all hear of it. The value are the seconds that are left, 0 for none.
    bool ChangeMissionState(int id, int state, float value = 0);
    void StartMissions(int stage);
    void EndMissions(int stage);  ///< those that nobody has decided
    void SendMissionStatesTo(HCLIENT client) const;
    void UpdateMissions(float seconds);

private:
    void UpdateRunning(AiMissionInfo& mission, float seconds);
    void UpdateWaiting(AiMissionInfo& mission, float seconds);

    std::map<int, AiMissionInfo> m_Missions;
};
