// A player of the hard station. A killed elite may make him fast for a while.
#pragma once

#include "modes/defence/player.h"

#include <cstdint>
#include <optional>

class CAI2PlayerController_BrokenStationHard : public CAI2PlayerController {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    float GetBoostDamageFactor() override { return 1; }

    void StartSpeedBoost(float seconds);
    /// The boost also ends with his life, or by a skill of his.
    bool HasSpeedBoost() const { return m_Boost.m_bActive && m_nSpeedBoostStart == m_Boost.m_Timer.m_nStart; }

protected:
    std::string GetRankName() const override { return "AI2BH"; }

private:
    std::optional<std::uint32_t> m_nSpeedBoostStart;  ///< clock; a boost that began at another time is a skill of his
};
