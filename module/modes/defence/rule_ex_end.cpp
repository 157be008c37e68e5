// The end of a match on Shipyard and BattleShip: won after the last round or by the boss's death, lost with the core.
#include "modes/defence/rewards.h"
#include "modes/defence/rule_ex.h"
#include "rules/round_mgr.h"
#include "rules/round_result.h"
#include "shell/globals.h"

std::unique_ptr<AI2FarmingManager> CGameRuleAI2ModeEx::CreateFarmingManager() {
    constexpr int kTableSize = 100;
    return std::make_unique<AI2FarmingManager>(kTableSize, AI2HitTable::kOneAfterTheOther);
}

void CGameRuleAI2ModeEx::EndGame() {
    constexpr float kDefeatScene = 5;  // seconds
    if (m_End.IsOver()) return;
    if (m_End.IsWon()) return EndGameVictory();
    if (m_fEndTimer == 0) BeginDefeat();
    if (m_fEndTimer < kDefeatScene) return;
    SendCoreState(kCoreFallen);
    SendGameEnd();
}

void CGameRuleAI2ModeEx::BeginDefeat() { SendCoreState(kCoreFalls); }

void CGameRuleAI2ModeEx::EndGameVictory() {
    constexpr float kVictoryScene = 10;  // seconds
    UpdateLevelEnd(m_fEndTimer - kVictoryScene);
}

void CGameRuleAI2ModeEx::FinishGame() {
    if (m_End.IsOver()) return;
    if (g_pRoundMgr) g_pRoundMgr->EndRound({.m_nRoundWinner = kPlayerTeam});
    SendGameEnd();
}
