// What a round-end event reports, and the awards that follow a round.
#pragma once

#include "shell/numbers.h"

#include <cstdint>

/// How a round went. The round manager counts the reasons.
enum class RoundEndReason : std::int32_t {
    ExplodedNobodyLeft = 0,  ///< the bomb exploded, and team 0 has no living player
    DefusedNobodyLeft = 1,   ///< the bomb was defused, and team 0 has no living player
    EliminatedWhilePlanted = 2,
    Exploded = 3,
    Defused = 4,
    Other = 5,  ///< goal, elimination, clock, vote
    BombTimeOver = 6,
};
inline constexpr int kRoundEndReasons = 7;

struct RoundResult {
    std::uint8_t m_nRoundWinner = kNoTeam;
    std::uint8_t m_nGameWinner = kNoTeam;  ///< kNoTeam: the match isn't decided
    bool m_bObjective = false;             ///< decided by the bomb
    bool m_bTimeOver = false;              ///< decided by the clock or by a vote
    RoundEndReason m_nReason = RoundEndReason::Other;
};

enum class AwardKind : std::int32_t {
    None = 0,
    MostPoints = 1,  ///< match counter A
    MostCounterC = 2,
    BombPlanter = 3,
    BombDefuser = 4,
    TopKiller = 5,  ///< settles a tie of the first one; in a death match most of counter D
    MostCounterE = 6,
    MostCounterH = 7,
    LowHealthSurvivor = 8,
    MostCounterF = 9,
    MostCounterG = 10,
};

struct RoundAward {
    bool m_bAwarded = false;
    AwardKind m_nKind = AwardKind::None;
    std::int32_t m_nUserNumber = -1;
};
