// The end of a match on a defence map: what decides it, what the players get, and the report.
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/defence/defence_weapon.h"
#include "modes/defence/player.h"
#include "modes/defence/rewards.h"
#include "modes/defence/rule.h"
#include "protocol/game_end.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

// Decides when a defence match is over and who has won, pays the players and sends the report.
// CheckGameOver looks at the round counter and the core, and DecideGame turns the result into a
// winner in m_End. UpdateLevelEnd then clears the field, gives the payout its time and moves to
// the end state through FinishGame. SendGameEnd closes m_End before it builds the report, which
// keeps it from going out twice.
constexpr float kPayoutWait = 5;  // seconds
constexpr int kClearRewardBoxes = 5;
constexpr int kFarmingTableSize = 1000;

}  // namespace

std::unique_ptr<AI2FarmingManager> CGameRuleAI2Mode::CreateFarmingManager() {
    return std::make_unique<AI2FarmingManager>(kFarmingTableSize, AI2HitTable::kRandomEntry);
}

std::unique_ptr<AI2ClearRewardManager> CGameRuleAI2Mode::CreateClearRewardManager() {
    return std::make_unique<AI2ClearRewardManager>(kClearRewardBoxes);
}

HOBJECT CGameRuleAI2Mode::GetHitOwner(HOBJECT attacker) {
    const auto* const weapon = FindObject<CAI2DefenceWeapon>(attacker);
    return weapon ? weapon->m_hOwner : attacker;
}

void CGameRuleAI2Mode::OfferFarmingKill(HOBJECT killer) {
    // The hit may come from a placed weapon, so its owner is looked up first. Whatever isn't a
    // player's character ends as null here, and computer players draw nothing.
    auto* const player = dynamic_cast<CPlayerObj*>(FindCharacterById(GetHitOwner(killer)));
    if (m_pFarming && player && !player->IsComputerPlayer()) m_pFarming->OnMonsterKilled(player);
}

// A limit of 0 means that the core can't be lost. Damage equal to the limit is already enough.
bool CGameRuleAI2Mode::IsCoreLost() const { return m_nCoreLimit > 0 && m_nCoreDamage >= m_nCoreLimit; }

// The counter must have passed the last round: of 10 rounds, it stands at 11. Without the test for
// 0, a map with no rounds would count as cleared in round 1.
bool CGameRuleAI2Mode::IsCleared() const { return GetRound() > m_nMaxRound && m_nMaxRound > 0 && !IsCoreLost(); }

bool CGameRuleAI2Mode::CheckGameOver() {
    // A decided match is over whatever the counter says, for example after a boss's death with
    // rounds still to come.
    if (!m_End.IsPlayed()) return true;
    if (!g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) return false;
    return GetRound() > m_nMaxRound || IsCoreLost();
}

void CGameRuleAI2Mode::DecideGame() { m_End.Decide(IsCleared() ? kPlayerTeam : kMonsterTeam); }

bool CGameRuleAI2Mode::UpdateLevelEnd(float seconds) {
    // Monsters are removed on each call, also during the wait, so nothing that still arrives can
    // disturb the payout.
    RemoveAllMonsters();
    if (m_End.IsWon() && m_pClearReward) m_pClearReward->BeginPayout();
    if (seconds < kPayoutWait) return false;
    if (m_End.IsWon()) PayClearReward();
    FinishGame();
    return true;
}

void CGameRuleAI2Mode::PayClearReward() {
    // The manager's own state tells whether a payout is still due; in any state but kWaits this
    // does nothing.
    if (!m_pClearReward || m_pClearReward->m_nState != AI2ClearRewardManager::kWaits) return;
    m_pClearReward->PayAll();
}

void CGameRuleAI2Mode::FinishGame() {
    // Keeps a repeated call from starting the end state again while it runs, or after the report
    // is out.
    if (m_nGameState == kStateGameEnd || m_End.IsOver()) return;
    ClearGameStates();
    BeginGameState(kStateGameEnd);
}

void CGameRuleAI2Mode::EndGame() { SendGameEnd(); }

// --- The report

void CGameRuleAI2Mode::SendGameEnd() {
    // Without a round manager the match isn't closed, so a later call can still send the report.
    if (m_End.IsOver() || !g_pRoundMgr) return;
    m_End.Close();
    if (m_End.IsWon()) g_pRoundMgr->m_EPMgr.CalcEventEP(-1, kEPLevelWin);  // everybody who is there
    const auto report = NewGameEndReport();
    report->m_bRoomFlag = GetRoomInfo()->bReadyAtOnce;
    report->m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    report->m_nAIStatCounter = g_pRoundMgr->m_anAIStatCounter;
    for (int slot = 0; slot < kMaxPlayers; ++slot) FillReportSlot(*report, slot);
    ClearReportedShots(*report);
    // Comes after the slots are filled, as it writes this mode's results into the same report.
    FillGameEnd(*report);
    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
}

/// Once the last player has left, the round manager ends the match.
void CGameRuleAI2Mode::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) { FillGameEnd(report); }

void CGameRuleAI2Mode::FillGameEnd(GAMEPROTO_SS_GAMEEND& report) {
    report.m_nWinner = m_End.GetWinner();
    report.m_nOutcome = m_End.IsWon();
    report.m_nAIResultFlags = m_End.IsWon();
    // A cleared match has counted one round too far: 11 of 10 is reported as 10. The inner max
    // keeps the upper bound from falling below 0, which std::clamp requires.
    report.m_nAILevel = static_cast<std::uint16_t>(std::clamp(GetRound(), 0, std::max(m_nMaxRound, 0)));
    report.m_nPurchases = m_anPurchases;
    // The round manager must exist here; SendGameEnd has checked that before. Fractions are cut:
    // 93.8 becomes 93.
    const int seconds = static_cast<int>(g_pRoundMgr->GetMatchTime());
    ForEachPerson<CAI2PlayerController>(PlaysInMatch, [&](CAI2PlayerController& player) {
        const int slot = player.tCharacterIndex;
        // With a lost core the rank is taken for 0 seconds instead of the time played. A clear
        // time is written only for a win.
        report.m_nAI2Rank[slot] = player.GetRank(IsCoreLost() ? 0 : seconds, report.m_nAIReward[slot]);
        report.m_nRevives[slot] = static_cast<std::uint8_t>(player.m_nFuncItemUses);
        if (m_End.IsWon()) report.m_nAI2ClearTime[slot] = static_cast<std::uint32_t>(seconds);
    });
}
