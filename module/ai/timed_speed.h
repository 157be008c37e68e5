// A factor on the speed of a monster or a soldier, for some seconds.
#pragma once

#include <cstdint>

class TimedSpeed {
public:
    void Start(float seconds, float factor);  ///< the factor counts as 0 to 1
    void Update();
    void Reset();
    float GetFactor() const { return m_fTime > 0 ? m_fFactor : 1; }

private:
    float m_fTime = -1;  ///< seconds that are left
    float m_fFactor = 1;
    std::uint32_t m_nClock = 0;  ///< of the last update, ms
};
