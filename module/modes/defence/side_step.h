// A monster that has taken much damage steps aside for a while.
#pragma once

#include "engine/types.h"

#include <string>

class CAI2_AISystem_SideStep {
public:
    explicit CAI2_AISystem_SideStep(const std::string& prefix);  ///< of its script values

    void Reset();
    void AddDamage(int amount, const LTVector& position, const LTVector& target);
    void Update(float seconds);
    LTVector Shift(const LTVector& position, const LTVector& goal) const;  ///< the goal while it steps aside
    bool IsActive() const { return m_fTimeLeft > 0; }
    float GetSpeedRate() const { return IsActive() ? m_fSpeedRate : 1; }

private:
    int m_nActiveDamage = 0;  ///< that starts a step
    float m_fMinimumLength = 0;
    int m_nProbability = 0;  ///< percent
    float m_fSpeedRate = 1;
    float m_fMoveValue = 0;
    float m_fCoolTime = 0;  ///< seconds, like the next one
    float m_fStepTime = 0;

    int m_nDamage = 0;
    float m_fTimeLeft = 0;
    float m_fCoolTimeLeft = 0;
    float m_fSide = 1;  ///< 1 to the right, -1 to the left
};
