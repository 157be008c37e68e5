// Timers with names, and what happens when they run out.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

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
    struct Timer {
        float elapsed = 0;
        float duration = 0;
        bool repeat = false;
        bool running = false;
    };
    std::map<std::string, Timer, std::less<>> m_Timers;
    std::map<std::string, std::function<void()>, std::less<>> m_Callbacks;
    std::vector<std::string> m_Killed;
};
