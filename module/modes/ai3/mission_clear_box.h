// The boxes that players draw for a mission of the canyon.
#pragma once

class CAI3MissionClearBoxSystem {
public:
    void Reset();                                                        ///< reads the scripts' odds
    void AwardBoxes(int mission, int reward, bool isSubMissionCleared);  ///< the reward is 0 to 2
};
