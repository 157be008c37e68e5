// Timers with names, and what happens when they run out.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

/// A callback may start and end timers, also its own, and clear the table.
class NamedTimerTable {
public:
    void SetTimer(float seconds, bool repeat, std::string_view name);  ///< starts it anew if it runs
    void BindCallback(std::string_view name, std::function<void()> callback);
    bool IsTimerRunning(std::string_view name) const;
    void KillTimer(std::string_view name);  ///< with the next update
    void KillAllTimers();
    void Clear();
    void Reset();  ///< as Clear, but timers that were ended stay so
    void Update(float seconds);

private:
    struct Entry {
        float elapsed = 0;
        float duration = 0;
        bool repeat = false;
        bool running = false;
        bool exists = false;  ///< else the name only has a callback, or nothing
        bool killed = false;  ///< ends with the next update
        std::function<void()> callback;
    };
    Entry& At(std::string_view name);
    const Entry* FindTimer(std::string_view name) const;

    /// By name, and in that order. Entries stay when their timer has ended, so that a callback can't pull them away
    /// and the next start takes no memory.
    std::map<std::string, Entry, std::less<>> m_Entries;
};
