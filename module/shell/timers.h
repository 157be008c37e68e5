// Timers: how far something has got that takes a while. They count milliseconds of the engine's clock.
#pragma once

#include "shell/memory_pool.h"

#include <cstdint>
#include <vector>

/// Runs from 0 to 1. One that was never started never gets done; one that would end after the clock has wrapped is done
/// at once.
struct TimeController {
    bool m_bDone = false;
    std::uint32_t m_nStart = 0;     ///< clock at the start
    std::uint32_t m_nDuration = 0;  ///< milliseconds
    float m_fValue = 0;             ///< progress at the last update, 0 to 1; a new start leaves it as it is

    std::uint32_t Start(std::uint32_t duration);  ///< answers the duration
    void Update(std::uint32_t now);
    bool IsRunning() const { return !m_bDone && (m_nStart != 0 || m_nDuration != 0); }
};

bool HasJustEnded(TimeController& timer);  ///< looks at the clock; true once for each start

/// Reads the clock into `stop`. Both become 0 for a watch that was never started, and when the clock has wrapped since.
void StopWatch(std::uint32_t& start, std::uint32_t& stop);

/// Makes controllers and updates all of them together. They live as long as the manager.
class TimeControllerManager {
public:
    TimeControllerManager();
    virtual ~TimeControllerManager();

    void Reset();                        ///< forgets the controllers; from now on the pool grows one by one
    TimeController* CreateController();  ///< as it was left by whoever had it before: start it
    void Remove(TimeController* controller);
    void Update();

private:
    std::vector<TimeController*> m_Controllers;
    MemoryPool<TimeController> m_Pool;
};
