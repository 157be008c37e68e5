#include "server/hand_over.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "equipment/armor.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/slot_weapon.h"
#include "protocol/running_game.h"
#include "protocol/user_stat.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "server/user_report.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <algorithm>

namespace {

/// A slot without a user travels as zeros throughout.
constexpr ResumeRecord kEmptySlot = [] {
    ResumeRecord record;
    for (ResumedWeapon& weapon : record.tWeapon) weapon.nId = 0;
    record.rotation = {0, 0, 0, 0};
    return record;
}();

void FillRound(RoomExtInfo& match) {
    match.bRoundInProgress = g_pRoundMgr->m_bRoundStarted;
    match.bRoundCounts = g_pRoundMgr->m_bCountedRound;
    match.fRoundTimeLeft = g_pRoundMgr->m_fRoundTimeLeft;
    // Where the round begins anew, all that was played counts as time of the match.
    match.fRoundPlayTime = BeginsRoundAnew(GetGameType()) ? g_pRoundMgr->GetMatchTime() : g_pRoundMgr->m_fRoundPlayTime;
    match.fWaitBetweenRounds = g_pRoundMgr->m_fWaitTimeLeftBetweenRounds;
    match.fModeTime = g_pRoundMgr->m_fFreezeTimeLeft;
    std::ranges::copy(g_pRoundMgr->m_anRoundEndReasons, match.anRoundEndReason.begin());
}

void FillBomb(RoomExtInfo& match) {
    if (g_pExplosive) {
        match.bBombPlanted = g_pExplosive->m_nState == BombState::Planted;
        match.fBombTime = g_pExplosive->m_fTimer;
        match.nBombPlanter = g_pExplosive->m_nPlanterUserNumber;
        g_pServer->GetPosition(g_pExplosive->m_hObject, match.bombPosition);
    }
    // In a light team match others may lie about.
    match.bBombDropped = !match.bBombPlanted && FindDroppedBombPosition(&match.bombPosition);
}

ResumedWeapon DescribeWeapon(const CWeapon* weapon) {
    if (!weapon) return {};
    return {weapon->m_nWeaponId, weapon->m_bItemOption, weapon->m_nClip, weapon->m_nReserve};
}

/// 0 for none.
std::uint32_t GetArmorItemOf(const CCharacter& character, std::size_t part) {
    const CArmor* const armor = GetArmor(character.m_anArmorIndex[part]);
    return armor ? armor->m_nItemId : 0;
}

void FillResults(ResumeRecord& record, const CCharacter& character) {
    const ScoreBlock& score = character.m_tScore;
    std::ranges::transform(kResumedScoreEntries, record.anScore.begin(), [&](int entry) { return score[entry]; });
    for (std::size_t group = 0; group < record.anCounterA.size(); ++group) {
        record.anCounterA[group] = static_cast<std::uint16_t>(score[kScoreGroupKills + group]);
        record.anCounterB[group] = static_cast<std::uint16_t>(score[kScoreGroupHeadKills + group]);
    }
    record.anResult = {static_cast<std::uint8_t>(score[kScoreBombsPlanted]),
                       static_cast<std::uint8_t>(score[kScoreBombsExploded]),
                       static_cast<std::uint8_t>(score[kScoreBombsDefused])};
    record.nResult = static_cast<std::uint16_t>(score[kScoreDamageGiven]);
    record.nLastResult = static_cast<std::uint8_t>(score[kScoreTeamKills]);
    if (IsAIGameType(GetGameType()))
        record.anExtra = {static_cast<std::uint32_t>(score[kScoreAIKills]),
                          static_cast<std::uint32_t>(std::max(character.m_nBaseLife, 0))};
    if (GetGameType() == kGameTypeMoneyMatch)
        record.anExtra = {character.m_nGameMoney,
                          PackCounters(GetArmorItemOf(character, 0), GetArmorItemOf(character, 1))};
}

ResumeRecord DescribeUser(const CCharacter& character, const UserInfo& user) {
    ResumeRecord record = kEmptySlot;
    record.bInUse = true;
    record.nUserNumber = user.nUserNumber;
    record.nHealth = character.m_nHealth;
    FillResults(record, character);
    if (const RespawnInfo* const respawn = g_pRoundMgr->GetRespawnInfo(character.tCharacterIndex)) {
        record.bDead = respawn->m_bObserver;
        record.bPresent = respawn->m_bInUse;
        record.fRespawnTime = respawn->m_fTimeToRespawn;
        if (HasLivedInRound(character.tCharacterIndex))
            record.fBuyTime = respawn->m_fBuyTimeLeft > 0 ? respawn->m_fBuyTimeLeft : kBuyTimeOver;
    }
    record.nWeaponSlot = static_cast<std::uint8_t>(character.GetCurrentWeaponSlot());
    for (int slot = 0; slot < kWeaponSlots; ++slot)
        record.tWeapon[slot] = DescribeWeapon(GetWeapon(character.GetWeaponSlotItem(slot)));
    HandOverHits(record, character);
    HandOverHonours(record, character);
    record.nEP = g_pRoundMgr->m_EPMgr.LogUserEP(user.nUserNumber);
    record.nGP = g_pRoundMgr->m_GPAwardTable.Get(user.nUserNumber);
    record.nBaseEP = g_pRoundMgr->m_EPMgr.GetCommittedEP(user.nUserNumber);
    record.nBaseGP = g_pRoundMgr->m_GPAwardTable.GetCommittedGP(user.nUserNumber);
    std::ranges::transform(user.tBag, record.anShotCount.begin(),
                           [](const WeaponBag& bag) { return static_cast<std::uint16_t>(bag.nShotCount); });
    record.nItemCount = static_cast<std::uint8_t>(character.GetInventoryCount());
    record.tItem = character.m_aInventory;
    return record;
}

/// Who hasn't come from another server yet goes on with what he had there.
void PassOnRecords(RoomExtInfo& match) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const ResumeRecord* const known = FindResumeRecord(slot);
        if (!known || (g_pCharacterMgr->GetCharacter(slot) && !IsLoading(slot))) continue;
        match.tSlot[slot] = *known;
        match.tSlot[slot].bDead |= !g_pRoundMgr->m_bResumedRound;  // another round has begun without him
    }
}

/// The sides are changing: the other one begins there, at its starts, and has as long as the first one took.
void BeginSecondEscape(RoomExtInfo& match) {
    match.fRoundTimeLeft = g_pRoundMgr->m_fRoundTimeOverride;
    match.fRoundPlayTime = 0;
    for (ResumeRecord& user : match.tSlot) user.nHealth = 0, user.fRespawnTime = 0;
}

void DescribeMatch(RoomExtInfo& match) {
    match.bResumed = true;
    match.tSlot.fill(kEmptySlot);
    if (!g_pRoundMgr) return;
    if (const RoomExtInfo& before = *GetRoomExtInfo(); before.bResumed) {  // it hasn't gone on here yet
        match = before;
        return;
    }
    DescribeTeams(*g_pRoundMgr, match);
    FillRound(match);
    FillBomb(match);
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (CCharacter* const character = g_pCharacterMgr->GetCharacter(slot)) {
            LeaveGunAndRope(*character);  // both stay here
            match.tSlot[slot] = DescribeUser(*character, *GetUserInfoSlot(slot));
        }
    RuleHook_HandOver(match);
    PassOnRecords(match);
    if (g_pRoundMgr->m_bTeamChange && !g_pRoundMgr->m_bTeamChangeRoundStarted) BeginSecondEscape(match);
}

void SendHostResults(HCLIENT host) {
    const int slot = g_pSShell->m_nHostSlot;
    const UserInfo* const user = GetPresentUser(slot);
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    if (!user || !character) return;
    GAMEPROTO_SC_HOST_USER_STAT stat;
    if (g_pRoundMgr) FillUserEarnings(stat, *character, *user);
    FillUserCounters(stat, *character, *user);
    FillUserBelongings(stat, *character);
    SendToClient(Pack(MSG_SC_HOST_USER_STAT, stat), host);
}

}  // namespace

void HandOverMatch() {
    GAMEPROTO_SC_GAME_RUNNING_INFO running;
    DescribeMatch(running.m_Match);
    const HCLIENT host = GetHostClient();
    if (g_pRoundMgr) {
        PrintLog(PrintLevel::Information, "m_pRoundMgr->SetHostExitReqSent(LTTRUE)\r\n");
        g_pRoundMgr->SetHostExitReqSent();
    }
    SendHostResults(host);
    SendToClient(Pack(MSG_SC_GAME_RUNNING_INFO, running), host);
}
