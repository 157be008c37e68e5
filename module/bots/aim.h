// Where a bot looks.
#pragma once

#include "engine/types.h"
#include "shell/timers.h"

#include <cstdint>
#include <optional>

class AIServerObject_Bot;

class BotAimController {
public:
    explicit BotAimController(AIServerObject_Bot& bot) : m_Bot(bot) {}

    void Reset();  ///< it follows nobody
    void Update();
    void SetTrackedTarget(HOBJECT object) { m_hTracked = object; }  ///< keeps looking at him, as long as he lives
    void TrackFor(HOBJECT object, std::uint32_t duration);          ///< ms; 0: without end

    // Nothing while it keeps looking at somebody.

    void AimAt(HOBJECT object);                  ///< at once
    void LookToward(const LTVector& direction);  ///< by and by, unless it fights

private:
    void TurnToward(const LTVector& point);
    void TurnOn();

    AIServerObject_Bot& m_Bot;
    HOBJECT m_hTracked;
    TimeController m_TrackTimer;
    std::optional<float> m_Yaw;  ///< that it turns to
};
