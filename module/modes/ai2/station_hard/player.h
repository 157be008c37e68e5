// A player of the hard station. A killed elite may make him fast for a while.
#pragma once

#include "modes/ai2/player.h"

class CAI2PlayerController_BrokenStationHard : public CAI2PlayerController {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    float GetBoostDamageFactor() override { return 1; }
    void OnBoostEnd() override { m_bSpeedBoost = false; }

    void StartSpeedBoost(float seconds);
    /// The boost also ends with his life, or by a skill of his.
    bool HasSpeedBoost() const { return m_bSpeedBoost && m_Boost.m_bActive; }

protected:
    std::string GetRankName() const override { return "AI2BH"; }

private:
    bool m_bSpeedBoost = false;
};
