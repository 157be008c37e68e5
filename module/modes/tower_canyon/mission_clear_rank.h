// How well each player has fought in a mission of the canyon.
#pragma once

#include "modes/tower_canyon/rank_points.h"

class CAI3MissionClearRankSystem {
public:
    void Reset();  ///< reads the scripts' points
    /// The reward is 0 to 2. Before the boxes are drawn; what players have done in the next mission counts anew.
    void ComputeRanks(int mission, int reward, bool isSubMissionCleared);
    void ApplyBoxResults(int reward);
    void SendRankData() const;

private:
    AI3RankPoints m_Points;
    int m_nMission = 0;  ///< the last one that was ranked, 0 for none
    bool m_bSubMissionCleared = false;
    std::vector<AI3RankRecord> m_Records;
};
