#pragma once

#include <cstdint>
#include <functional>

namespace host {

/// The time of a match.
struct MatchClock {
    double now = 0;          ///< seconds since the start
    float frameSeconds = 0;  ///< of the current frame
    std::uint32_t frame = 0;
    std::uint32_t milliseconds = 0;  ///< what the millisecond clock showed at the start

    std::uint32_t Milliseconds() const {
        return milliseconds + static_cast<std::uint32_t>(static_cast<std::uint64_t>(now * 1000 + 0.001));
    }
};

/// Every call of the engine into the module that answers to none of the module's own. What has to wait for its end
/// (AllObjectsCreated, clients that are dropped) follows then.
class ModuleCalls {
public:
    std::function<void()> whatHasWaited;
    std::function<void(bool)> onPassage;  ///< for who measures: true when the engine enters the module, else it is back

    template <class Call>
    void Run(Call call) {
        if (m_nDepth++ == 0 && onPassage) onPassage(true);
        call();
        if (m_nDepth == 1) whatHasWaited();
        if (--m_nDepth == 0 && onPassage) onPassage(false);
    }
    /// Work of the engine that the module waits for, but isn't to blame for.
    template <class Work>
    void RunOutside(Work work) {
        const bool isPassage = m_nDepth > 0 && onPassage;
        if (isPassage) onPassage(false);
        work();
        if (isPassage) onPassage(true);
    }

private:
    int m_nDepth = 0;
};

}  // namespace host
