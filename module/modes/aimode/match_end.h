// How a match against monsters ends: one side has won it, and later it is over. Neither is ever taken back.
#pragma once

#include "rules/ai_levels.h"

class MatchEnd {
public:
    bool IsPlayed() const { return m_eState == kPlayed; }  ///< nobody has won yet
    bool IsOver() const { return m_eState == kOver; }      ///< reported, or released without a report
    bool IsWon() const { return m_eWinner == kPlayerTeam; }
    AITeam GetWinner() const { return m_eWinner; }  ///< the monsters as long as the players haven't won

    /// Only the first one counts.
    void Decide(AITeam winner) {
        if (!IsPlayed()) return;
        m_eState = kDecided;
        m_eWinner = winner;
    }
    void Close() { m_eState = kOver; }

private:
    enum State { kPlayed, kDecided, kOver };

    State m_eState = kPlayed;
    AITeam m_eWinner = kMonsterTeam;
};
