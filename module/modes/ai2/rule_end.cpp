// The end of a match on a defence map: what decides it, what the players get, and the report.
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/ai2/defence_weapon.h"
#include "modes/ai2/player.h"
#include "modes/ai2/rewards.h"
#include "modes/ai2/rule.h"
#include "protocol/game_end.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

// Counted from the start of the level's end, as UpdateLevelEnd gets it.
constexpr float kPayoutWait = 5;   // seconds
constexpr int kClearRewardBoxes = 5;
constexpr int kFarmingTableSize = 1000;

}  // namespace

std::unique_ptr<AI2FarmingManager> CGameRuleAI2Mode::CreateFarmingManager() {
    return std::make_unique<AI2FarmingManager>(kFarmingTableSize, AI2HitTable::kRandomEntry);
}

std::unique_ptr<AI2ClearRewardManager> CGameRuleAI2Mode::CreateClearRewardManager() {
    return std::make_unique<AI2ClearRewardManager>(kClearRewardBoxes);
}

// Turns a placed weapon into its owner and gives back any other handle unchanged, so callers may
// pass whatever has hit.
HOBJECT CGameRuleAI2Mode::GetHitOwner(HOBJECT attacker) {
    const auto* const weapon = dynamic_cast<const CAI2DefenceWeapon*>(g_pServer->ObjectOf(attacker));
    return weapon ? weapon->m_hOwner : attacker;
}

void CGameRuleAI2Mode::OfferFarmingKill(HOBJECT killer) {
    auto* const player = dynamic_cast<CPlayerObj*>(FindCharacterById(GetHitOwner(killer)));
    // Kills by computer players, or by something that leads to no player, earn nothing here.
    if (m_pFarming && player && !player->IsComputerPlayer()) m_pFarming->OnMonsterKilled(player);
}

/// Only rounds that were played to their end clear a match.
bool CGameRuleAI2Mode::CheckGameOver() {
    if (m_bGameEnded) return true;
    // Outside a running round nothing is decided, even if the core's damage has reached its limit.
    if (!g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) return false;
    // A core limit of 0 turns off defeat by core damage. The last round itself still has to be
    // played: with a maximum of 30 the match ends when the round becomes 31.
    m_bGameEnded = (m_nCoreLimit > 0 && m_nCoreDamage >= m_nCoreLimit) || GetRound() > m_nMaxRound;
    return m_bGameEnded;
}

// Called repeatedly with the time since the end began. Returns true only where there is no reward
// manager and the game is finished right here; otherwise the manager's state carries the progress.
bool CGameRuleAI2Mode::UpdateLevelEnd(float seconds) {
    // The same test as in FinishGame. A match lost by its core in round 12 of 30 is not cleared,
    // and a maximum of 0 never counts as cleared.
    const bool isCleared = m_nMaxRound > 0 && GetRound() > m_nMaxRound;
    RemoveAllMonsters();
    if (m_pFarming) m_pFarming->EndLevel();
    if (isCleared && m_pClearReward) m_pClearReward->BeginPayout();
    if (seconds < kPayoutWait) return false;
    if (!m_pClearReward) {
        FinishGame();
        return true;
    }
    if (!isCleared) {
        // There is nothing to pay after a defeat, so the payout is marked as done without PayAll.
        m_pClearReward->m_nState = AI2ClearRewardManager::kDone;
    } else if (m_pClearReward->m_nState == AI2ClearRewardManager::kWaits) {
        // Only from the waiting state, so a payout in any other state is left alone by later
        // updates.
        m_pClearReward->PayAll();
        if (g_pRoundMgr) g_pRoundMgr->m_EPMgr.CalcEventEP(-1, 0);
    }
    return false;
}

void CGameRuleAI2Mode::FinishGame() {
    // A second call, or one after the report has gone out, changes nothing.
    if (m_nGameState == kStateGameEnd || m_bHalted) return;
    // Settled before the states change, because FillGameEnd later reports it as the outcome.
    m_bCleared = m_nMaxRound > 0 && GetRound() > m_nMaxRound;
    ClearGameStates();
    BeginGameState(kStateGameEnd);
}

void CGameRuleAI2Mode::EndGame() { SendGameEnd(); }

// --- The report

void CGameRuleAI2Mode::SendGameEnd() {
    // The flag lets the report out only once. The round manager is required because FillAI2Report
    // reads it without a check of its own.
    if (m_bHalted || !g_pRoundMgr) return;
    m_bHalted = true;
    const auto report = NewGameEndReport();
    FillGameEnd(*report);
    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
}

void CGameRuleAI2Mode::FillGameEnd(GAMEPROTO_SS_GAMEEND& report) {
    FillAI2Report(report);
    report.m_nOutcome = m_bCleared;
}

void CGameRuleAI2Mode::FillAI2Report(GAMEPROTO_SS_GAMEEND& report) {
    report.m_bRoomFlag = GetRoomInfo()->bFlag1;
    report.m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    // The round counter runs one past the last round on a clear, so 31 of 30 is reported as 30.
    // The inner max keeps the upper bound from falling below 0, which std::clamp does not allow.
    report.m_nAILevel = static_cast<std::uint16_t>(std::clamp(GetRound(), 0, std::max(m_nMaxRound, 0)));
    report.m_nAIStatCounter = g_pRoundMgr->m_anAIStatCounter;
    report.m_nPurchases = m_anPurchases;
    const int seconds = static_cast<int>(g_pRoundMgr->GetMatchTime());
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        // Done for every slot, before the line below skips those without a human player in the
        // match.
        FillReportSlot(report, slot);
        auto* const player = dynamic_cast<CAI2PlayerController*>(GetCharacterInSlot(slot));
        if (!player || !PlaysInMatch(slot) || player->IsComputerPlayer()) continue;
        const bool hasCore = m_nCoreDamage < m_nCoreLimit;
        // The rank depends on match time and core damage; with the core lost it is 0.
        report.m_nAI2Rank[slot] = hasCore ? player->GetRank(seconds, m_nCoreDamage) : 0;
        if (m_bCleared) report.m_nAI2ClearTime[slot] = static_cast<std::uint32_t>(seconds);
    }
    ClearReportedShots(report);
}
