#include "rules/rewards.h"

#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "modes/wave/fighter_bomber.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

constexpr std::uint8_t kDeathMilestone = 31;  // to the server application
constexpr int kMilestoneDeaths = 100;

constexpr int kMaxAIPoints = 99'999'998;

/// The EP of an AI match: those of the book and a bonus for the kills, at the rate of such matches.
std::int16_t ComputeAIMatchEP(int ep, int killCount) {
    constexpr double kRate = 1.75;
    constexpr double kLimit = 5000;
    const int kills = TruncateToInt32(killCount * 0.1);
    const std::int32_t* const block = GetEPModeBlock();
    const int bonus = TruncateToInt32(kills * 0.0002) * (block ? block[2] : 0);
    return TruncateToInt16(std::min((ep + bonus) * kRate, kLimit));
}

void LeaveRule(CCharacter* character, std::uint8_t slot) {
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (!player) return;
    RuleHook_LogOutClient(player->m_hClient, slot);
    player->ClearSkillWeaponState();
    FighterBomberManager::GetInstance().StopOwner(player->m_hObject);
}

/// Neither a mutant nor the human boss.
bool IsLivingHuman(const CCharacter& character) {
    return character.m_bAlive && !character.m_bNano && !character.m_bHumanBoss;
}

int CountHumans(std::span<const RespawnInfo> records) {
    int count = 0;
    for (const RespawnInfo& record : records) {
        const CCharacter* const character = record.m_bInUse ? record.GetCharacter() : nullptr;
        if (!character) continue;
        PrintLogMsg(134, character->m_nCharacterKind);
        count += character->IsHuman();
    }
    PrintLogMsg(135, count);
    return count;
}

}  // namespace

std::int16_t CalcPlayTimeReward(float joinTime) {
    constexpr int kPerMinute = 4;
    return static_cast<std::int16_t>(std::max<int>(g_pRoundMgr->GetRoundTimeLeft(joinTime), 0) / 60 * kPerMinute);
}

int CalcGameEndPointRewardDelta(int /*killCount*/, int killScore) {
    return std::clamp(killScore / 10, 0, kMaxAIPoints);
}

std::int16_t CalcGameEndEP(int userNumber, int killCount) {
    return ComputeAIMatchEP(g_pRoundMgr->m_EPMgr.LogUserEP(userNumber), killCount);
}

std::int16_t CalcGameEndPoints2(int userNumber, int killCount, bool /*adjust*/) {
    return ComputeAIMatchEP(g_pRoundMgr->m_EPMgr.GetUserBasicEP(userNumber), killCount);
}

// Players who leave.

bool CRoundMgr::RemovePlayer(std::uint8_t slot) {
    LeaveRule(g_pCharacterMgr->GetCharacter(slot), slot);
    RespawnInfo* const record = GetRespawnInfo(slot);
    if (record) {
        const CCharacter* const character = record->GetCharacter();
        if (IsZeda4GameType(GetGameType()) && character && IsLivingHuman(*character)) m_TeamTable.StepBackStage();
        *record = {.m_bDead = true, .m_fTimeToRespawn = kNoRespawn};
        m_TeamTable.RemovePlayerFromTeam(slot);
        m_DecisionVotes.reset(slot);  // he may come back into another one
    }
    if (CountHumans(m_RespawnInfo) == 0) EndEmptyMatch();
    if (m_bDecisionVote) CheckDecisionVote();
    if (slot == m_nFirstKiller) m_nFirstKiller = kNoPlayer;
    return record != nullptr;
}

void CRoundMgr::EndEmptyMatch() {
    m_nGameEndReason = IsAIGameType(GetGameType()) ? 0 : 2;
    ResetAIModeWeaponScaling();
    if (m_pAIModeSystem) FighterBomberManager::GetInstance().Clear();
    m_pAIModeSystem.reset();
    OnGameEnd();
    RuleHook_ReleaseMatchObjects();
    m_bRoundStarted = false;
    g_pServer->SetNextUpdate(m_hObject, 0);
}

CCharacter* CRoundMgr::OnPlayerGameEnd(std::uint8_t slot) {
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    if (!character) return nullptr;
    RecordAIResult();
    SendPlayerGameEnd(slot);
    return character;
}

void CRoundMgr::CheckDeathMilestone() {
    if (GetGameType() != kGameTypeTeamDeathMatch || m_bDeathMilestoneSent ||
        m_TeamTable.GetRoundDeaths(0) + m_TeamTable.GetRoundDeaths(1) < kMilestoneDeaths)
        return;
    m_bDeathMilestoneSent = true;
    TellServerApp(kDeathMilestone);
}

// Bonus levels.

BonusLevel* CRoundMgr::FindPendingBonusLevel(int level) {
    for (const auto& bonus : m_BonusLevels)
        if (!bonus->m_bActive && bonus->m_nLevel == level) return m_pBonusLevel = bonus.get();
    return nullptr;
}

bool CRoundMgr::IsBonusLevelDone(int level) const {
    return std::ranges::any_of(m_BonusLevels,
                               [=](const auto& bonus) { return bonus->m_bActive && bonus->m_nLevel == level; });
}

void CRoundMgr::ClearBonusLevels() {
    m_pBonusLevel = nullptr;
    m_BonusLevels.clear();
}

// VVIP scans.

int CRoundMgr::GetRequestCount(int userNumber) const {
    const auto count = m_RequestCounts.find(userNumber);
    return count != m_RequestCounts.end() ? count->second : 0;
}

void CRoundMgr::AddRequestCount(int userNumber) { ++m_RequestCounts[userNumber]; }
void CRoundMgr::ClearRequestCounts() { m_RequestCounts.clear(); }

bool CRoundMgr::FindTopKiller(std::span<CCharacter* const> characters, int& userNumber) const {
    const auto kills = [](const CCharacter* character) { return character->m_tScore[kScoreKills]; };
    userNumber = -1;
    if (characters.empty()) return false;
    const CCharacter* const best = *std::ranges::max_element(characters, {}, kills);  // the first of equals
    if (std::ranges::all_of(characters, [&](const CCharacter* other) { return kills(other) == kills(best); }))
        return false;
    userNumber = best->GetScoreUserNumber();
    return true;
}
