// Where a bot looks.
#pragma once

#include "engine/types.h"
#include "shell/timers.h"

#include <cstdint>

class AIServerObject_Bot;

class BotAimController {
public:
    explicit BotAimController(AIServerObject_Bot& bot) : m_Bot(bot) {}

    void Reset();  ///< it follows nobody
    void Update();
    void SetTrackedTarget(HOBJECT object);                  ///< keeps looking at him
    void TrackFor(HOBJECT object, std::uint32_t duration);  ///< ms; 0: without end

    // Nothing while it keeps looking at somebody.

    void AimAt(HOBJECT object);                  ///< at once
    void LookToward(const LTVector& direction);  ///< by and by, unless it fights

private:
    [[maybe_unused]] AIServerObject_Bot& m_Bot;
    HOBJECT m_hTracked;
    TimeController m_TrackTimer;
};
