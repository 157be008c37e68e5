// Missions in which everybody collects points: followers have to get as many as the commander.
#pragma once

#include "modes/kings/cards/mission_card.h"

#include <vector>

class ScoredCard : public CMissionCard {
public:
    void JudgeResults() override;
    void ClearObjects() override;
    bool IsRestrictedHit(CCharacter*, HOBJECT, const DamageStruct&) override { return true; }

protected:
    void BeginScores() { m_Scores.assign(kMaxPlayers, 0); }
    void BeginScoresOfMission();  ///< -1 for those who have no part in it
    /// Tells everybody. False, and nothing happens, as long as nothing counts.
    bool AddScore(int player, int points);

    std::vector<int> m_Scores;  ///< by slot; empty as long as nothing counts
};

/// They shoot at targets. A hit in the middle counts twice.
class ShootingCard : public ScoredCard {
public:
    void PlaceCardPlayers() override;
    void OnTargetHit(HOBJECT shooter, const DamageStruct& hit) override;
};
