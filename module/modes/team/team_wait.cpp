/*
 * Counted rounds and enough live teams never wait; otherwise m_bNoForceEnd, MayBeginAlone or two
 * teams with players suffice.
 */
#include "modes/team/team_wait.h"

#include "rules/round_decision.h"
#include "rules/round_mgr.h"

bool IsWaitingForTeam(const CRoundMgr& rounds) {
    const CRoundTeamTable& teams = rounds.m_TeamTable;
    if (rounds.m_bCountedRound || teams.HasEnoughLiveTeams()) return false;
    return rounds.m_bNoForceEnd || MayBeginAlone() || teams.CountTeamsWithPlayers() > 1;
}
