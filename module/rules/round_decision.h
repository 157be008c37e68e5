// What several round-end events look at.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <cstdint>

class CRoundMgr;
struct RoundResult;

/// Players who are alive in the round, by team.
std::array<int, kMaxPlayers> CountLivingByTeam(const CRoundMgr& rounds);

/// Whoever is there before his opponents waits for them, and has won nothing.
bool MayBeginAlone();

bool IsTimeUp(const CRoundMgr& rounds);  ///< never in a round without a limit

/// Team 0 or 1, kNoTeam when both have as many.
constexpr std::uint8_t PickHigher(int team0, int team1) {
    if (team0 == team1) return kNoTeam;
    return team0 > team1 ? 0 : 1;
}

/// Whether the players have voted to end the round. The winner has more kills, then the best player, then luck.
bool EndByVote(const CRoundMgr& rounds, RoundResult& result);

void TellRoundReached(int round);             ///< the server application; against monsters the level
void TellRoundOver(const CRoundMgr& rounds);  ///< the same, as the bomb matches do
