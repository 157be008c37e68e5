// What a player has achieved in a Vazu6 match, in this round and in all.
#pragma once

namespace Nano {

/// The match's report, the round's best player and the score board read it.
class PlayerScore_Vazu6 {
public:
    void ClearRound();
    void AddPoints(int points);
    void AddKill();
    void AddDeath() { ++m_nDeaths; }
    void AddInfection() { ++m_nRoundInfections; }
    void AddDamage(int damage);
    void AddCollected(int points);
    void AddRewardA(int reward);  ///< only what is above 0, like the next one
    void AddRewardB(int reward);
    void AddSurvivalBonus();  ///< the more players, the more

    int m_nRewardA = 0;  ///< experience on top of what the points bring
    int m_nRewardB = 0;  ///< fame on top of what the collected points bring
    int m_nPoints = 0;
    int m_nKills = 0;
    int m_nDeaths = 0;
    int m_nDamage = 0;
    int m_nCollected = 0;  ///< points that count for fame

    int m_nRoundPoints = 0;
    int m_nRoundKills = 0;
    int m_nRoundInfections = 0;
    int m_nRoundDamage = 0;
};

}  // namespace Nano
