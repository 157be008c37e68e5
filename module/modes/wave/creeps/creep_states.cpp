/*
 * Leads a creep from its delivery to the end of what it gives. On the main machine Reset leads to
 * Idle, Idle to Domination, and Domination to Score, or back to Idle if everybody leaves. During
 * Score the other team can start the destroy state on the second machine. The states ask the creep
 * for its member counts and for changes of state, so the counts must be current before a state is
 * told that somebody has come or gone.
 */
#include "modes/wave/creeps/creep_states.h"

#include "modes/wave/creeps/creep.h"
#include "modes/wave/creeps/creep_volume.h"
#include "rules/player_records.h"
#include "shell/log.h"

namespace {

// Progress grows by seconds times members, so one player needs about 15 seconds to win or destroy
// a creep, and three need about 5.
constexpr float kDominationTime = 15;  // of one player
constexpr float kDestroyTime = 15;
constexpr float kBonusRatio = 1;  // of each further player

// Signed, so that a record of 255 compares as -1 with team numbers.
int GetTeamOf(const CCharacter& character) { return static_cast<std::int8_t>(GetTeamRecordOfCharacter(&character)); }
int GetOtherTeam(int team) { return team == 0 ? 1 : 0; }

}  // namespace

// --- The machine

void WaveStateMachine::AddState(std::string_view name, std::unique_ptr<Wave_State> state) {
    // A name that is already there keeps its first state. The map holds only views, so the text of
    // a name must outlive the machine.
    m_States.try_emplace(name, std::move(state));
}

Wave_State* WaveStateMachine::FindState(std::string_view name) const {
    const auto state = m_States.find(name);
    return state != m_States.end() ? state->second.get() : nullptr;
}

// An unknown name changes nothing. The new state is in place before Enter runs, since Enter may
// ask for yet another change, as Idle does when somebody is inside already; for the same reason
// nothing may follow that call.
void WaveStateMachine::ChangeState(std::string_view name) {
    const auto next = m_States.find(name);
    if (next == m_States.end()) return;
    if (m_pCurrent) m_pCurrent->Exit();
    m_CurrentName = next->first;
    m_pCurrent = next->second.get();
    m_pCurrent->Enter();
}

// --- Before it is won

void ResetWaveCreepState::Enter() {
    m_fElapsed = 0;
    m_fDuration = m_Creep.BeginWait();
}

/// The helicopter takes off in time to arrive when the wait is over.
void ResetWaveCreepState::Update(float seconds) {
    // The lead time is in milliseconds: with a wait of 120 and a lead of 20000 this holds from
    // just after 100. It stays true until the wait ends, so LaunchDelivery is called repeatedly.
    if (m_fDuration < m_fElapsed + m_Creep.GetDeliveryLeadTime() * 0.001f) m_Creep.LaunchDelivery();
    if (m_fDuration < m_fElapsed) return m_Creep.ChangeMainState(kCreepIdle);
    m_fElapsed += seconds;
}

/// After a wait that was shortened the helicopter can have landed already.
void IdleWaveCreepState::Enter() {
    if (m_Creep.GetMemberCount(0) > 0 || m_Creep.GetMemberCount(1) > 0) m_Creep.ChangeMainState(kCreepDomination);
}

void IdleWaveCreepState::OnMemberEnter(const CCharacter& /*character*/) { m_Creep.ChangeMainState(kCreepDomination); }

void DominationWaveCreepState::TellTeam() const {
    m_Creep.SendStartToTeam(m_fElapsed, kDominationTime, m_nTeam, kBonusRatio);
}

void DominationWaveCreepState::Enter() {
    m_fElapsed = 0;
    // Team 0 goes first if both stand there. The start message precedes the pause, so a contested
    // creep begins paused at zero.
    m_nTeam = m_Creep.GetMemberCount(0) > 0 ? 0 : 1;
    m_nMembers = m_Creep.GetMemberCount(m_nTeam);
    TellTeam();
    const int other = GetOtherTeam(m_nTeam);
    m_bPaused = m_Creep.GetMemberCount(other) > 0;
    if (m_bPaused) m_Creep.SendPause(m_fElapsed, kDominationTime, other, m_nTeam);
}

void DominationWaveCreepState::Update(float seconds) {
    if (m_bPaused) return;
    if (kDominationTime < m_fElapsed) {
        // Set before the change, because the score state decides by the owner who may destroy the
        // creep.
        m_Creep.m_nOwnerTeam = m_Creep.m_nActingTeam = m_nTeam;
        return m_Creep.ChangeMainState(kCreepScore);
    }
    const float added = static_cast<float>(m_nMembers) * seconds;
    m_fElapsed += added;
    PrintLog(PrintLevel::Debug, "DominationTime = %f AddTime = %f MemberCount = %d  BonusRatio = %f \r\n", m_fElapsed,
             added, m_nMembers, kBonusRatio);
}

void DominationWaveCreepState::OnMemberEnter(const CCharacter& character) {
    const int team = GetTeamOf(character);
    m_nMembers = m_Creep.GetMemberCount(m_nTeam);
    if (team != m_nTeam) {
        m_bPaused = true;
        m_Creep.SendPause(m_fElapsed, kDominationTime, team, m_nTeam);
    } else if (!m_bPaused) {
        // While paused nothing is sent; OnMemberLeave tells the team its new count when the last
        // enemy goes.
        TellTeam();
    }
}

/// The last one hands it over to the enemies who stand there.
void DominationWaveCreepState::OnMemberLeave(const CCharacter& character) {
    const int team = GetTeamOf(character);
    const int own = m_nMembers = m_Creep.GetMemberCount(m_nTeam);
    const int others = m_Creep.GetMemberCount(GetOtherTeam(m_nTeam));
    if (team != m_nTeam) {
        if (m_Creep.GetMemberCount(team) > 0) return;
        m_bPaused = false;
        TellTeam();
        m_Creep.SendCancelDomination(character);
    } else if (own > 0) {
        if (others == 0) TellTeam();
    } else if (others == 0) {
        m_Creep.CancelToIdle(team);
    } else {
        m_Creep.SendCancelDomination(character);
        // Domination begins again from zero, and as nobody of the old team is left, Enter picks
        // the other one.
        m_Creep.ChangeMainState(kCreepDomination);
    }
}

// --- Afterwards

void ScoreWaveCreepState::Enter() {
    m_fElapsed = 0;
    m_Creep.OnDominated(*this);
}

void ScoreWaveCreepState::Update(float seconds) {
    if (m_fDuration < m_fElapsed) return m_Creep.OnEndScore();
    m_fElapsed += seconds;
}

void ScoreWaveCreepState::BeginDestroy(int team) {
    // An owner inside protects the creep, and a destruction under way isn't begun again. The
    // acting team is set before the change because DestoryWaveCreepState::Enter reads it.
    if (m_Creep.GetMemberCount(m_Creep.m_nOwnerTeam) > 0 || m_Creep.IsBeingDestroyed()) return;
    m_Creep.m_nActingTeam = team;
    m_Creep.ChangeDestroyState(kCreepDestroy);
}

void ScoreWaveCreepState::OnMemberEnter(const CCharacter& character) {
    const int team = GetTeamOf(character);
    if (m_Creep.GetKind() == kCreepBuff && team == GetOtherTeam(m_Creep.m_nOwnerTeam)) BeginDestroy(team);
}

void ScoreWaveCreepState::OnMemberLeave(const CCharacter& /*character*/) {
    const int other = GetOtherTeam(m_Creep.m_nOwnerTeam);
    // When the last owner leaves, enemies who are still inside begin at once.
    if (m_Creep.GetMemberCount(other) > 0) BeginDestroy(other);
}

void DestoryWaveCreepState::Enter() {
    m_fElapsed = 0;
    m_bPaused = false;
    m_nMembers = m_Creep.GetMemberCount(m_Creep.m_nActingTeam);
    m_Creep.SendStartToAll(m_fElapsed, kDestroyTime, m_Creep.m_nActingTeam, 0);
}

void DestoryWaveCreepState::Exit() {
    m_Creep.SendCancelDestroy();
    m_fElapsed = 0;
}

void DestoryWaveCreepState::Update(float seconds) {
    if (m_bPaused) return;
    if (kDestroyTime < m_fElapsed) return m_Creep.OnDestoryed();
    m_fElapsed += static_cast<float>(m_nMembers) * seconds;
}

void DestoryWaveCreepState::OnMemberEnter(const CCharacter& character) {
    if (m_Creep.GetKind() != kCreepBuff) return;
    const int destroyer = m_Creep.m_nActingTeam;
    m_nMembers = m_Creep.GetMemberCount(destroyer);
    if (GetTeamOf(character) == destroyer) {
        m_Creep.SendStartToAll(m_fElapsed, kDestroyTime, destroyer, kBonusRatio);
    } else {
        // The elapsed time is kept, so the destruction goes on from there once the last defender
        // has left.
        m_bPaused = true;
        m_Creep.SendPauseDestroy(m_fElapsed, kDestroyTime);
    }
}

void DestoryWaveCreepState::OnMemberLeave(const CCharacter& character) {
    if (m_Creep.GetKind() != kCreepBuff) return;
    const int team = GetTeamOf(character), destroyer = m_Creep.m_nActingTeam;
    m_nMembers = m_Creep.GetMemberCount(destroyer);
    if (team == destroyer) {
        if (m_nMembers > 0)
            m_Creep.SendStartToAll(m_fElapsed, kDestroyTime, destroyer, kBonusRatio);
        else
            m_Creep.OnDestroyerLeft(character);
    } else if (m_Creep.GetMemberCount(team) == 0) {
        m_bPaused = false;
        m_Creep.SendStartToAll(m_fElapsed, kDestroyTime, destroyer, kBonusRatio);
    }
}
