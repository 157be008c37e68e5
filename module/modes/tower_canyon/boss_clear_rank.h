// How well each player has fought a boss of the tower.
#pragma once

#include "modes/tower_canyon/rank_points.h"

class AI3ServerObject;

class CAI3BossClearRankSystem {
public:
    void Reset();                                    ///< reads the scripts' points
    void ComputeRanks(const AI3ServerObject& boss);  ///< at his death, before the boxes are drawn
    void CollectBoxResults();
    void SendRankData() const;

private:
    AI3RankPoints m_Points;
    int m_nBoss = -1;  ///< `AI3ServerObject::m_nBossIndex` of the last one
    std::vector<AI3RankRecord> m_Records;
};
