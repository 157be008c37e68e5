/*
 * Turns readings of the engine's millisecond clock into progress, an end or a measured span. Start
 * notes the clock and Update compares a later reading with it; once m_bDone is set, IsRunning
 * keeps the timer still until the next Start. The manager lists the timers it took from its pool
 * and updates them with one common reading.
 */
#include "shell/timers.h"

#include "shell/globals.h"

#include <algorithm>

std::uint32_t TimeController::Start(std::uint32_t duration) {
    m_nStart = g_pServer->Milliseconds();
    m_nDuration = duration;
    m_bDone = false;
    return duration;
}

void TimeController::Update(std::uint32_t now) {
    if (!IsRunning()) return;
    const std::uint32_t elapsed = now - m_nStart, end = m_nStart + m_nDuration;
    const bool hasBegun = now != 0 && elapsed <= INT32_MAX;        // `now` may have been read before the start
    // With start 1000 and duration 400, a reading of 1100 gives 0.25 and 1400 ends it. A reading
    // of 990 wraps `elapsed` to 4294967286, so hasBegun is false and m_fValue stays.
    m_bDone = now >= end || (hasBegun && elapsed >= m_nDuration);  // the clock may have wrapped since the start
    if (m_bDone)
        m_fValue = 1;
    else if (hasBegun && elapsed > 0)
        m_fValue = static_cast<float>(static_cast<double>(elapsed) / m_nDuration);
}

bool HasJustEnded(TimeController& timer) {
    if (!timer.IsRunning()) return false;
    // If someone else's update has already ended the timer, this line isn't reached and the end
    // isn't reported here.
    timer.Update(g_pServer->Milliseconds());
    return timer.m_bDone;
}

void StopWatch(std::uint32_t& start, std::uint32_t& stop) {
    stop = g_pServer->Milliseconds();
    if (start == 0 || start > stop) start = stop = 0;
}

TimeControllerManager::TimeControllerManager() = default;

TimeControllerManager::~TimeControllerManager() = default;

void TimeControllerManager::Reset() {
    m_Controllers.clear();
    m_Pool.Init(1, 1);
}

TimeController* TimeControllerManager::CreateController() {
    TimeController* const controller = m_Pool.Allocate();
    // Update dereferences what the list holds, so a failed allocation must stay out of it.
    if (controller) m_Controllers.push_back(controller);
    return controller;
}

void TimeControllerManager::Remove(TimeController* controller) {
    const auto place = std::find(m_Controllers.begin(), m_Controllers.end(), controller);
    // A pointer that isn't in the list, such as one removed before, doesn't reach the pool.
    if (place == m_Controllers.end()) return;
    m_Pool.Release(controller);
    m_Controllers.erase(place);
}

void TimeControllerManager::Update() {
    if (m_Controllers.empty()) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    for (TimeController* controller : m_Controllers) controller->Update(now);
}
