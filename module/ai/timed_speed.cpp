/*
 * Runs down the time of a speed factor by the server clock, after which GetFactor answers 1 again.
 */
#include "ai/timed_speed.h"

#include "shell/globals.h"

#include <algorithm>
#include <utility>

void TimedSpeed::Start(float seconds, float factor) {
    m_fTime = seconds;
    m_fFactor = std::clamp(factor, 0.0f, 1.0f);
}

void TimedSpeed::Update() {
    // Start leaves the clock alone, so Update has to run between effects too, or the idle time is
    // taken off the next one.
    const std::uint32_t now = g_pServer->Milliseconds(), elapsed = now - std::exchange(m_nClock, now);
    if (m_fTime > 0) m_fTime -= static_cast<float>(elapsed) * 0.001f;
}

void TimedSpeed::Reset() {
    m_fTime = -1;
    m_fFactor = 1;
    m_nClock = g_pServer->Milliseconds();
}
