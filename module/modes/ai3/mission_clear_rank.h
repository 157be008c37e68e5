// How well each player has fought in a mission of the canyon.
#pragma once

#include "modes/ai3/rank_points.h"

class CAI3MissionClearRankSystem {
public:
    void Reset();  ///< reads the scripts' points
    /// The reward is 0 to 2. Before the boxes are drawn.
    void ComputeRanks(int mission, int reward, bool isSubMissionCleared);
    void ApplyBoxResults(int reward);
    void SendRankData() const;
};
