/*
 * Packs a running match into one message for the client that goes on with it, and sends this to
 * the leaving host's client together with the host's own results. HandOverMatch drives it.
 * DescribeMatch first copies the teams, the round and the bomb from the round manager and the
 * explosive, then chooses for each slot between the live character and the record that came with
 * the match from the server before. The match is read before the round manager learns that the
 * host goes. The results are sent first and the match second.
 */
#include "server/hand_over.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/slot_weapon.h"
#include "protocol/running_game.h"
#include "protocol/user_stat.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "server/user_report.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

/// A slot without a user travels as zeros throughout.
constexpr ResumeRecord kEmptySlot = [] {
    // Weapon ids and rotation are set to zero by hand instead of being left to the defaults of the
    // record. DescribeUser starts from a copy of this, so the rotation of a user who is here
    // travels as zeros too.
    ResumeRecord record;
    for (ResumedWeapon& weapon : record.tWeapon) weapon.nId = 0;
    record.rotation = {0, 0, 0, 0};
    return record;
}();

void FillTeams(RoomExtInfo& match) {
    const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    // The index in the message is the team number, and the size of the array in the message sets
    // how many teams travel. The four values are given by position, so their order must be that of
    // the members.
    for (std::uint8_t team = 0; team < match.tTeam.size(); ++team)
        match.tTeam[team] = {teams.GetRoundWins(team), teams.GetWinStreak(team), teams.GetDeaths(team),
                             teams.GetRoundDeaths(team)};
}

// The freeze time travels as fModeTime; the other values keep much the same names on both sides.
void FillRound(RoomExtInfo& match) {
    match.bRoundInProgress = g_pRoundMgr->m_bRoundStarted;
    match.bRoundCounts = g_pRoundMgr->m_bCountedRound;
    match.fRoundTimeLeft = g_pRoundMgr->m_fRoundTimeLeft;
    match.fRoundPlayTime = g_pRoundMgr->m_fRoundPlayTime;
    match.fWaitBetweenRounds = g_pRoundMgr->m_fWaitTimeLeftBetweenRounds;
    match.fModeTime = g_pRoundMgr->m_fFreezeTimeLeft;
}

/// Of a planted and a dropped one the place is that of the dropped one.
void FillBomb(RoomExtInfo& match) {
    // Without an explosive the planted state, the timer and the planter keep the defaults of the
    // message.
    if (g_pExplosive) {
        match.bBombPlanted = g_pExplosive->m_nState == BombState::Planted;
        match.fBombTime = g_pExplosive->m_fTimer;
        match.nBombPlanter = g_pExplosive->m_nPlanterUserNumber;
        g_pServer->GetPosition(g_pExplosive->m_hObject, match.bombPosition);
    }
    // Comes last because it gets the same position member that the explosive has just filled.
    match.bBombDropped = FindDroppedBombPosition(&match.bombPosition);
}

ResumedWeapon DescribeWeapon(const CWeapon* weapon) {
    // An empty weapon slot gives a default ResumedWeapon, whereas kEmptySlot sets the id to 0
    // itself.
    if (!weapon) return {};
    return {weapon->m_nWeaponId, weapon->m_bItemOption, weapon->m_nClip, weapon->m_nReserve};
}

void FillResults(ResumeRecord& record, const CCharacter& character) {
    const ScoreBlock& score = character.m_tScore;
    // The place in anScore is the place in kResumedScoreEntries, not the score index. Whoever
    // reads the record must walk the same table in the same order.
    std::ranges::transform(kResumedScoreEntries, record.anScore.begin(), [&](int entry) { return score[entry]; });
    // The groups lie one after another in the score block, so group 2 is read at kScoreGroupKills
    // + 2. Both counters are cut to 16 bits: 65536 would arrive as 0.
    for (std::size_t group = 0; group < record.anCounterA.size(); ++group) {
        record.anCounterA[group] = static_cast<std::uint16_t>(score[kScoreGroupKills + group]);
        record.anCounterB[group] = static_cast<std::uint16_t>(score[kScoreGroupHeadKills + group]);
    }
    record.anResult = {static_cast<std::uint8_t>(score[kScoreBombsPlanted]),
                       static_cast<std::uint8_t>(score[kScoreBombsExploded]),
                       static_cast<std::uint8_t>(score[kScoreBombsDefused])};
    record.nResult = static_cast<std::uint16_t>(score[kScoreDamageGiven]);
    record.nLastResult = static_cast<std::uint8_t>(score[kScoreTeamKills]);
}

ResumeRecord DescribeUser(const CCharacter& character, const UserInfo& user) {
    ResumeRecord record = kEmptySlot;
    record.bInUse = true;
    record.nUserNumber = user.nUserNumber;
    record.nHealth = character.m_nHealth;
    FillResults(record, character);
    // Somebody without respawn information keeps the zeros of kEmptySlot in these four members.
    if (const RespawnInfo* const respawn = g_pRoundMgr->GetRespawnInfo(character.tCharacterIndex)) {
        record.bDead = respawn->m_bObserver;
        record.bPresent = respawn->m_bInUse;
        record.fRespawnTime = respawn->m_fTimeToRespawn;
        record.fBuyTime = respawn->m_fBuyTimeLeft;
    }
    record.nWeaponSlot = static_cast<std::uint8_t>(character.GetCurrentWeaponSlot());
    for (int slot = 0; slot < kWeaponSlots; ++slot)
        record.tWeapon[slot] = DescribeWeapon(GetWeapon(character.GetWeaponSlotItem(slot)));
    // The totals and the part that is already committed travel separately, for EP as for GP.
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

/// Of somebody who is still on his way from the server before this one. When another round has begun here meanwhile, it
/// has a bomb of its own, and he only keeps what he has reached.
ResumeRecord PassOn(ResumeRecord record) {
    if (g_pRoundMgr->m_bResumedRound) return record;
    // Only what belongs to the round is reset. Score, EP, GP and items stay as they came.
    record.nHealth = 0;
    record.fRespawnTime = kNoRespawn;
    record.tWeapon = {};
    return record;
}

void DescribeMatch(RoomExtInfo& match) {
    // Set before the check for the round manager, so that even without one the message is marked
    // as resumed and has a defined record in every slot.
    match.bResumed = true;
    match.tSlot.fill(kEmptySlot);
    if (!g_pRoundMgr) return;
    if (const RoomExtInfo& before = *GetRoomExtInfo(); before.bResumed) {  // it hasn't gone on here yet
        match = before;
        return;
    }
    FillTeams(match);
    FillRound(match);
    FillBomb(match);
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        // Whoever has lost his place to somebody else, and is still connected, has been reported.
        const bool isHis = GetPresentUser(slot) && FindReportedCharacter(slot);
        CCharacter* const character = isHis ? g_pCharacterMgr->GetCharacter(slot) : nullptr;
        const ResumeRecord* const known = FindResumeRecord(slot);
        // The old record wins if no character of his is here or if GoesOnAlive says so for the
        // slot. Otherwise the live character is described, and with neither of them the slot stays
        // empty.
        if (known && (!character || GoesOnAlive(slot))) {
            match.tSlot[slot] = PassOn(*known);
        } else if (character) {
            // Must come before DescribeUser, which reads the weapon slots and the current slot.
            LeaveGunAndRope(*character);  // both stay here
            match.tSlot[slot] = DescribeUser(*character, *GetUserInfoSlot(slot));
        }
    }
}

/// Against monsters the bonus for his kills is that of the experience table.
int GetAIMatchEP(const CCharacter& character, int userNumber) {
    // Each step drops its fraction. With 125 in kScoreAIKills, 12000 in block[2] and 100 EP, kills
    // is 12, the bonus is 28 (from 28.8), and the result is 128 * 1.75 = 224. Without a block the
    // bonus is 0.
    const std::int32_t* const block = GetEPModeBlock();
    const int kills = TruncateToInt32(character.m_tScore[kScoreAIKills] * 0.1);
    const int bonus = TruncateToInt32(kills * 0.0002 * (block ? block[2] : 0));
    return TruncateToInt32((g_pRoundMgr->m_EPMgr.LogUserEP(userNumber) + bonus) * 1.75);
}

void SendHostResults(HCLIENT host) {
    const int slot = g_pSShell->m_nHostSlot;
    const UserInfo* const user = GetPresentUser(slot);
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    // No message goes out if the host has no present user or no character. Without a round manager
    // it still goes, but without earnings.
    if (!user || !character) return;
    GAMEPROTO_SC_HOST_USER_STAT stat;
    if (g_pRoundMgr) {
        FillUserEarnings(stat, *character, *user);
        // Replaces the EP that FillUserEarnings has just written, so it must stay behind that
        // call.
        if (IsAIGameType(GetGameType()) && CanEarn(slot)) stat.m_nEP = GetAIMatchEP(*character, user->nUserNumber);
    }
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
