/*
 * Runs a creep through two state machines side by side: the main one for waiting, winning and
 * scoring, the other for an attack on a creep that is held. The states decide when something
 * happens and call back into the methods here, which keep the lists of members, send the notices
 * and start the next round. StartProcess puts both machines into their first state and belongs
 * before the first Update. A creep that comes once is marked as removed at its end and then stands
 * still.
 */
#include "modes/wave/creeps/creep.h"

#include "character/character.h"
#include "modes/wave/creeps/creep_volume.h"
#include "modes/wave/team_stats.h"
#include "rules/player_records.h"
#include "shell/log.h"
#include "shell/object_list.h"

#include <algorithm>
#include <utility>

WaveCreep::WaveCreep(int kind, CCReepVolume& volume, bool repeats, const CreepDelays& delays)
    : m_nKind(kind), m_bRepeats(repeats), m_Delays(delays), m_hVolume(volume.m_hObject), m_Helicopter(*this) {
    m_Main.AddState(kCreepReset, std::make_unique<ResetWaveCreepState>(*this));
    m_Main.AddState(kCreepIdle, std::make_unique<IdleWaveCreepState>(*this));
    m_Main.AddState(kCreepDomination, std::make_unique<DominationWaveCreepState>(*this));
    m_Main.AddState(kCreepScore, std::make_unique<ScoreWaveCreepState>(*this));
    m_Destroy.AddState(kCreepNotAttacked, std::make_unique<Wave_State>(*this));
    m_Destroy.AddState(kCreepDestroy, std::make_unique<DestoryWaveCreepState>(*this));
    volume.m_nKind = kind;
    // Stays off until the helicopter lands.
    volume.SetActive(false);
    PrintLog(PrintLevel::Debug, "Buff Creep Construct Call \n");
}

WaveCreep::~WaveCreep() {
    if (CCReepVolume* const volume = GetVolume()) volume->SetActive(false);
}

// The volume is kept as a handle and looked up at each use, so callers have to expect null once
// the object has gone.
CCReepVolume* WaveCreep::GetVolume() const { return FindObject<CCReepVolume>(m_hVolume); }

void WaveCreep::StartProcess() {
    ChangeMainState(kCreepReset);
    ChangeDestroyState(kCreepNotAttacked);
    PrintLog(PrintLevel::Debug, "Creep StartProcess Call \n");
}

/// One that is done only waits for its manager.
void WaveCreep::Update(float seconds) {
    // The flag is asked before each step, because a state may end the creep in its Update, and
    // then nothing after it should run.
    if (!m_bRemoved) m_Main.GetCurrent()->Update(seconds);
    if (!m_bRemoved) m_Destroy.GetCurrent()->Update(seconds);
    if (!m_bRemoved) m_Helicopter.Update();
}

float WaveCreep::BeginWait() {
    if (CCReepVolume* const volume = GetVolume()) {
        volume->SetActive(false);
        // Has to be done before the wait is timed, since GetDeliveryLeadTime depends on the length
        // of the new route.
        m_Helicopter.PlanRoute();
    }
    // exchange answers the old value: false at the first call, which picks m_fFirst, and true from
    // then on.
    return std::exchange(m_bStarted, true) ? m_Delays.m_fLater : m_Delays.m_fFirst;
}

void WaveCreep::ShortenResetWait() {
    constexpr float kShortWait = 10;
    auto& reset = static_cast<ResetWaveCreepState&>(*m_Main.FindState(kCreepReset));
    // Counted from what has already passed: at 42 s elapsed the wait now ends at 52.
    reset.m_fDuration = reset.m_fElapsed + kShortWait;
}

void WaveCreep::OnClientLogIn(HCLIENT client) { m_Helicopter.SendStateToClient(client); }

// --- Who stands there

void WaveCreep::OnMemberEnter(const CCharacter& character) {
    const std::uint8_t team = GetTeamRecordOfCharacter(&character);
    // He is on the list before the states hear of him, so GetMemberCount already includes him.
    // Someone of neither team is not counted, but the states are still told.
    if (team <= 1) m_Members[team].push_back(character.m_hObject);
    m_Main.GetCurrent()->OnMemberEnter(character);
    m_Destroy.GetCurrent()->OnMemberEnter(character);
}

/// He may have changed his team meanwhile.
void WaveCreep::OnMemberLeave(const CCharacter& character) {
    // Searches both lists instead of trusting his present team, and takes out a single entry.
    for (std::vector<HOBJECT>& members : m_Members) {
        const auto member = std::ranges::find(members, character.m_hObject);
        if (member == members.end()) continue;
        members.erase(member);
        break;
    }
    m_Main.GetCurrent()->OnMemberLeave(character);
    m_Destroy.GetCurrent()->OnMemberLeave(character);
}

void WaveCreep::OnDestroyerLeft(const CCharacter& character) {
    const std::uint8_t team = GetTeamRecordOfCharacter(&character);
    // The attack goes on while others of his team still stand there; the notice is sent either
    // way.
    if (team <= 1 && m_Members[team].empty()) ChangeDestroyState(kCreepNotAttacked);
    SendCancelDestroy();
}

// --- What it gives, and its end

void WaveCreep::OnDominated(ScoreWaveCreepState& score) {
    // Sends the duration as it is now, so a kind with its own scoring time must set it before it
    // calls this.
    SendDominated(score.m_fDuration);
    WaveTeamStats::GetInstance().AddDominatedCreep(m_nOwnerTeam, m_nKind);
}

void WaveCreep::OnEndScore() {
    SendDestroyed();
    // The lists are emptied without a leave for each member, so the next round counts from
    // nothing.
    m_Members = {};
    if (m_bRepeats) {
        ChangeMainState(kCreepReset);
    } else {
        PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] OnEndScore() SetRemoveCreep Kind:%d", m_nKind);
        RemoveInMgr();
    }
    ChangeDestroyState(kCreepNotAttacked);
    if (CCReepVolume* const volume = GetVolume()) {
        volume->SetLinkedState(false, CCReepVolume::kNoCaptor);
        volume->OnScoreEnd();
    }
}

void WaveCreep::OnDestoryed() {
    SendDestroyed();
    m_Members = {};
    if (!m_bRepeats) {
        PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] OnDestoryed() SetRemoveCreep Kind:%d", m_nKind);
        // Marked before the state changes below. The main machine goes back to its reset state
        // even for a creep that is done, but Update no longer runs it.
        RemoveInMgr();
    }
    if (CCReepVolume* const volume = GetVolume()) volume->SetLinkedState(false, CCReepVolume::kNoCaptor);
    ChangeMainState(kCreepReset);
    ChangeDestroyState(kCreepNotAttacked);
}

void WaveCreep::RemoveInMgr() {
    PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] WaveCreep::RemoveInMgr()");
    // Sets no more than a flag, since a state of this creep may be the caller and still has to
    // return. Whoever owns the creep asks IsRemovedInMgr.
    m_bRemoved = true;
}
