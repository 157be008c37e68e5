/*
 * Counts named timers up and runs their callbacks from Update, which first drops the timers marked
 * as killed and then moves the rest on. Ending a timer is therefore a mark, and the map keeps its
 * entries through every call, so a callback can change the table while Update walks it.
 */
#include "ai/scripted/named_timers.h"

#include <utility>

NamedTimerTable::Entry& NamedTimerTable::At(std::string_view name) {
    const auto found = m_Entries.find(name);
    return found != m_Entries.end() ? found->second : m_Entries[std::string(name)];
}

const NamedTimerTable::Entry* NamedTimerTable::FindTimer(std::string_view name) const {
    const auto found = m_Entries.find(name);
    return found != m_Entries.end() && found->second.exists ? &found->second : nullptr;
}

// The killed mark isn't cleared: a timer set between KillTimer and the next Update ends with that
// update.
void NamedTimerTable::SetTimer(float seconds, bool repeat, std::string_view name) {
    Entry& entry = At(name);
    entry.exists = entry.running = true;
    entry.elapsed = 0;
    entry.duration = seconds;
    entry.repeat = repeat;
}

void NamedTimerTable::BindCallback(std::string_view name, std::function<void()> callback) {
    At(name).callback = std::move(callback);
}

bool NamedTimerTable::IsTimerRunning(std::string_view name) const {
    const Entry* const timer = FindTimer(name);
    return timer && timer->running;
}

void NamedTimerTable::KillTimer(std::string_view name) {
    if (FindTimer(name)) At(name).killed = true;
}

void NamedTimerTable::KillAllTimers() {
    for (auto& [name, entry] : m_Entries)
        if (entry.exists) entry.killed = true;
}

void NamedTimerTable::Clear() {
    for (auto& [name, entry] : m_Entries) entry = {};
}

void NamedTimerTable::Reset() {
    for (auto& [name, entry] : m_Entries) entry = {.killed = entry.killed};
}

void NamedTimerTable::Update(float seconds) {
    for (auto& [name, entry] : m_Entries)
        if (std::exchange(entry.killed, false)) entry.exists = false;

    for (auto& [name, entry] : m_Entries) {
        if (!entry.exists) continue;
        if (entry.running) {
            entry.elapsed += seconds;
            // The time must be exceeded, not just reached: a duration of 1 with steps of 0.5 fires
            // at the third step.
            if (!(entry.elapsed > entry.duration)) continue;
            entry.running = false;
            entry.elapsed = 0;
        }
        if (const auto callback = entry.callback) callback();  // a copy, for it may bind another one
        // The callback may have cleared the table, and a cleared timer must not be set going
        // again.
        if (!entry.exists) continue;
        if (entry.repeat) {
            entry.running = true;
            entry.elapsed = 0;
        } else {
            entry.killed = true;
        }
    }
}
