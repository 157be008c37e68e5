// Spy and captain matches run their rounds themselves. Here they ask whether a team that isn't there has lost, or is
// still on its way.
#pragma once

class CRoundMgr;

/// Whether the round waits for a team, for as long as it loads. Such a round doesn't count, and the round manager
/// starts the next one as soon as both are there.
bool IsWaitingForTeam(const CRoundMgr& rounds);
