// What the hard station gives beside the usual rewards: hunter boxes for killed elites, and something for heroes.
#pragma once

#include "modes/defence/rewards.h"

class AI2FarmingManager_HardMode : public AI2FarmingManager {
public:
    using AI2FarmingManager::AI2FarmingManager;
    void ReadTuning() override;
    void SelectChance(int players, int level) override;
    void SetAllPercents(float percent) override;
    void OnEliteKilled(CPlayerObj* player) override;  ///< he may get a hunter box

private:
    FarmingChances m_HunterChances;
    float m_fHunterChance = 0;
    int m_nCompensationLevel = 0;  ///< from then on, who has no box yet has a chance of his own
    float m_fCompensationChance = 0;
};

/// Heroes keep most of their core.
class AI2ClearRewardManager_AdditionalHeroClear : public AI2ClearRewardManager {
public:
    using AI2ClearRewardManager::AI2ClearRewardManager;
    void Reset() override;
    void PrepareCodes() override;
    void PayPlayer(int slot) override;
    void SendHeroClear();  ///< once: all who are rewarded hear of it, and get one more code

private:
    bool m_bHeroNoticeSent = false;
    std::string m_strHeroCode;
};
