#include "modes/team/team_wait.h"

#include "rules/resume.h"
#include "rules/round_decision.h"
#include "rules/round_mgr.h"

bool TeamWait::IsWaiting(CRoundMgr& rounds) {
    const CRoundTeamTable& teams = rounds.m_TeamTable;
    if (teams.HasEnoughLiveTeams()) {
        m_bWereBothThere = true;
        return false;
    }
    const float now = g_pServer->GameTime();
    if (rounds.m_bResumedRound && !m_bWereBothThere && !m_fStart) m_fStart = now;
    const bool mayReturn = m_fStart && !m_bWereBothThere && now - *m_fStart < kTimeToComeBack;
    if (mayReturn) rounds.m_bCountedRound = false;
    const bool mayCome = mayReturn || rounds.m_bNoForceEnd || MayBeginAlone() || teams.CountTeamsWithPlayers() > 1;
    return !rounds.m_bCountedRound && mayCome;
}
