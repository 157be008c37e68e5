// Spy and captain matches run their rounds themselves. Here they ask whether a team that isn't there has lost, or is
// still on its way.
#pragma once

#include <optional>

class CRoundMgr;

/// Each match begins with a new one.
class TeamWait {
public:
    /// Whether the round waits for a team: for as long as it loads, and for some time after the match has come from
    /// another server. Such a round doesn't count, and the round manager starts the next one as soon as both are there.
    bool IsWaiting(CRoundMgr& rounds);

private:
    bool m_bWereBothThere = false;
    std::optional<float> m_fStart;  ///< engine time, after a hand-over
};
