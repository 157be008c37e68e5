// The waits of a match, one after the other. A state may begin others at its own begin and end.

#include "modes/aimode/ai_mode_rule_ex.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <utility>

namespace {

/// Monsters' patterns wait meanwhile.
void SetStateRunning(bool isRunning) {
    if (g_pRoundMgr) g_pRoundMgr->m_bGameStateRunning = isRunning;
}

}  // namespace

void CGameRule_AIModeEx::QueueGameState(int state) {
    if (state == kNoGameState) return;
    m_PendingStates.push_back(state);
    // A state queued from a begin or end handler only waits here, because m_nGameState still names
    // the running one.
    if (m_nGameState == kNoGameState) BeginNextGameState();
}

void CGameRule_AIModeEx::ClearGameStates() { m_PendingStates.clear(); }

void CGameRule_AIModeEx::BeginNextGameState() {
    if (m_PendingStates.empty()) return;
    const int state = m_PendingStates.front();
    m_PendingStates.pop_front();
    BeginGameState(state);
}

void CGameRule_AIModeEx::BeginGameState(int state) {
    // Works as a ticket: if the handler begins another state or calls ForgetGameStates, the count
    // differs and this call must stop. Going on would set the running flag again or end a state
    // that isn't its own.
    const std::uint32_t change = ++m_nStateChanges;
    m_nGameState = state;
    m_StateTimer = {};
    OnGameStateBegin(state);
    if (m_nStateChanges != change) return;
    SetStateRunning(true);
    // A state without a wait, such as one from the default branch, ends here at once, and
    // EndGameState begins the next in the queue.
    if (!IsGameStateTimerRunning()) EndGameState();
}

void CGameRule_AIModeEx::OnGameStateBegin(int state) {
    float seconds = 0;
    switch (state) {
        case kStateLevelBreak: seconds = m_fLevelBreakTime; break;
        case kStateGameEnd: seconds = m_fGameEndWait; break;
        case kStateGameStart: ReadScriptValues({{"AI2_WaitGameStartTime", &seconds}}); break;
        default: return;
    }
    m_StateTimer.Start(ToMilliseconds(seconds));
}

bool CGameRule_AIModeEx::IsGameStateTimerRunning() const {
    return m_StateTimer.m_nDuration != 0 && !m_StateTimer.m_bDone;
}

void CGameRule_AIModeEx::UpdateGameState() {
    if (m_nGameState == kNoGameState) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    m_StateTimer.Update(now);
    // The tick gets the time that is left: with a duration of 5000, a start at 1000 and now at
    // 3500, that is 2500.
    if (IsGameStateTimerRunning())
        OnGameStateTick(m_StateTimer.m_nDuration - (now - m_StateTimer.m_nStart));
    else
        EndGameState();
}

void CGameRule_AIModeEx::EndGameState() {
    const std::uint32_t change = m_nStateChanges;
    m_StateTimer = {};
    SetStateRunning(false);
    // The state keeps its number during the handler, so whatever that queues begins below, after
    // the end is complete.
    OnGameStateEnd(m_nGameState);
    if (m_nStateChanges != change) return;
    m_nGameState = kNoGameState;
    BeginNextGameState();
}

/// The next match may have another rule, and nobody else would let the patterns go on.
void CGameRule_AIModeEx::ForgetGameStates() {
    // Makes a BeginGameState or EndGameState that is still on the stack return without touching
    // what is cleared here.
    ++m_nStateChanges;
    m_nGameState = kNoGameState;
    m_StateTimer = {};
    ClearGameStates();
    SetStateRunning(false);
}
