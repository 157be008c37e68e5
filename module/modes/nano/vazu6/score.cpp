/*
 * Adds up what a player achieves, both for the round and for the match. Points, kills and damage
 * go into both sums at once, so ClearRound can zero the round's half without touching the match's.
 */
#include "modes/nano/vazu6/score.h"

#include "rules/participants.h"
#include "shell/capped_sum.h"

#include <algorithm>

namespace Nano {

void PlayerScore_Vazu6::ClearRound() { m_nRoundPoints = m_nRoundKills = m_nRoundInfections = m_nRoundDamage = 0; }

void PlayerScore_Vazu6::AddPoints(int points) {
    m_nRoundPoints = CappedSum(m_nRoundPoints, points);
    m_nPoints = CappedSum(m_nPoints, points);
}

void PlayerScore_Vazu6::AddKill() {
    ++m_nRoundKills;
    ++m_nKills;
}

void PlayerScore_Vazu6::AddDamage(int damage) {
    m_nRoundDamage = CappedSum(m_nRoundDamage, damage);
    m_nDamage = CappedSum(m_nDamage, damage);
}

void PlayerScore_Vazu6::AddCollected(int points) { m_nCollected = CappedSum(m_nCollected, points); }
void PlayerScore_Vazu6::AddRewardA(int reward) { m_nRewardA += std::max(reward, 0); }
void PlayerScore_Vazu6::AddRewardB(int reward) { m_nRewardB += std::max(reward, 0); }

void PlayerScore_Vazu6::AddSurvivalBonus() {
    constexpr int kBonusOfFullMatch = 10;
    // Multiplied before it is divided: the count divided by kMaxPlayers first would be 0 in
    // integers for a match that isn't full.
    const int bonus = kBonusOfFullMatch * CountPlayers(PlaysInMatch) / kMaxPlayers;
    AddRewardA(bonus);
    AddRewardB(bonus);
}

}  // namespace Nano
