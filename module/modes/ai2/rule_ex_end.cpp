// The end of a match on Shipyard and BattleShip: won after the last round or by the boss's death, lost with the core.
#include "modes/ai2/rewards.h"
#include "modes/ai2/rule_ex.h"
#include "rules/round_mgr.h"
#include "rules/round_result.h"
#include "shell/globals.h"

std::unique_ptr<AI2FarmingManager> CGameRuleAI2ModeEx::CreateFarmingManager() {
    constexpr int kTableSize = 100;
    return std::make_unique<AI2FarmingManager>(kTableSize, AI2HitTable::kOneAfterTheOther);
}

// Also decides between victory and defeat, which EndGame reads later. If the end is already set,
// m_bVictory stays as it is.
bool CGameRuleAI2ModeEx::CheckGameOver() {
    if (m_bGameEnded) return true;
    if (!g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) return false;
    const bool isCoreLost = m_nCoreLimit > 0 && m_nCoreDamage >= m_nCoreLimit;
    const bool isRoundLeft = GetRound() <= m_nMaxRound;
    // A lost core outweighs a finished last round: with damage 100 of 100 in round 31 of 30 the
    // match is over but not won.
    m_bVictory = !isCoreLost && !isRoundLeft && m_nMaxRound > 0;
    return isCoreLost || !isRoundLeft;
}

// Runs again and again until the report is sent. At timer 0 the core begins to fall, and from 5
// seconds on its fallen state and the report go out; SendGameEnd then sets m_bHalted, which stops
// further calls.
void CGameRuleAI2ModeEx::EndGame() {
    constexpr float kDefeatScene = 5;  // seconds
    if (m_bHalted) return;
    if (m_bVictory) return EndGameVictory();
    if (m_fEndTimer == 0) BeginDefeat();
    if (m_fEndTimer < kDefeatScene) return;
    SendCoreState(kCoreFallen);
    SendGameEnd();
}

void CGameRuleAI2ModeEx::BeginDefeat() { SendCoreState(kCoreFalls); }

void CGameRuleAI2ModeEx::EndGameVictory() {
    constexpr float kPayoutWait = 15;  // seconds
    if (m_pClearReward) m_pClearReward->BeginPayout();
    if (m_fEndTimer < kPayoutWait) return;
    if (m_pClearReward && m_pClearReward->m_nState == AI2ClearRewardManager::kWaits) {
        m_pClearReward->PayAll();
        if (g_pRoundMgr) g_pRoundMgr->m_EPMgr.CalcEventEP(-1, 0);
    }
    // If the payout is not done yet, a later call finishes the game. Without a reward manager only
    // the wait counts.
    if (!m_pClearReward || m_pClearReward->m_nState == AI2ClearRewardManager::kDone) FinishGame();
}

void CGameRuleAI2ModeEx::FinishGame() {
    constexpr std::uint8_t kPlayers = 1;
    if (m_bHalted) return;
    // Must be set before SendGameEnd, which copies it into the report.
    m_bCleared = true;
    if (g_pRoundMgr) g_pRoundMgr->EndRound({.m_nRoundWinner = kPlayers});
    SendGameEnd();
}
