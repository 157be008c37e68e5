/*
 * Gathers what a player has earned, counted and owned in a match into one record when he leaves,
 * and sends it off. ReportLeavingUser leads: it checks that the slot still belongs to the
 * character, has the Fill functions write their parts, lets the mode's rule change the record
 * halfway and sends it. The helpers above it work out EP and GP by game type. Afterwards the shot
 * counters and the reward code in the user's slot are emptied, so the record must be complete by
 * then.
 */
#include "server/user_report.h"

#include "ai/manager/object_manager.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "data/gp_bute.h"
#include "data/item_bute.h"
#include "modes/tower_canyon/leave_report.h"
#include "protocol/server_app.h"
#include "protocol/user_stat.h"
#include "rules/comeback.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/rewards.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <algorithm>

namespace {

// A float widened to double, a little above 1.35, so products that should be whole aren't cut to
// one less: 20 EP give 27.
constexpr double kGhostMatchRate = 1.35f;

// The counter holds tenths: 1239 counts as 123.
int GetAIKillScore(const CCharacter& character) { return TruncateToInt32(character.m_tScore[kScoreAIKills] * 0.1); }

/// Against monsters, who leaves early has no limit, but a bonus at another rate.
int GetFinalEP(const CCharacter& character, int userNumber) {
    const int ep = g_pRoundMgr->m_EPMgr.LogUserEP(userNumber);
    if (IsAIGameType(GetGameType())) {
        const GPBute* const money = GetGPBute();
        // Without the bute the factor is 0 and the bonus for kills falls away, but the 1.75 still
        // applies.
        const int factor = money ? money->TeamMatch.RoundWin : 0;
        // With 100 EP, a counter of 50000 and a factor of 300, the kill score is 5000, the bonus
        // 5000 * 0.0002 * 300 = 300 and the result (100 + 300) * 1.75 = 700.
        return TruncateToInt32((ep + TruncateToInt32(GetAIKillScore(character) * 0.0002 * factor)) * 1.75);
    }
    return IsGhostGameType(GetGameType()) ? TruncateToInt32(ep * kGhostMatchRate) : ep;
}

// Branches like GetFinalEP, but against monsters the raw kill counter goes in, not a tenth of it,
// and the 1.75 isn't applied here.
int GetBasicEP(const CCharacter& character, int userNumber) {
    if (IsAIGameType(GetGameType())) return CalcGameEndPoints2(userNumber, character.m_tScore[kScoreAIKills], false);
    const int ep = g_pRoundMgr->m_EPMgr.GetUserBasicEP(userNumber);
    return IsGhostGameType(GetGameType()) ? TruncateToInt32(ep * kGhostMatchRate) : ep;
}

// Matches against monsters pay by the time of joining and ignore the award table. The rate for
// team 0 depends on one exact game type, not on IsGhostGameType as the EP rate does.
int GetGP(const UserInfo& user, std::uint8_t team) {
    if (IsAIGameType(GetGameType())) return CalcPlayTimeReward(user.fJoinTime);
    const int award = g_pRoundMgr->m_GPAwardTable.Get(user.nUserNumber);
    const bool isRated = GetGameType() == kGameTypeGhostMatch && team == 0;
    return isRated ? TruncateToInt32(static_cast<double>(award) * GetAcquireGPBLRate()) : award;
}

// Section 0 is timed by the Action2 pair and section 1 by the Action pair. In other sections
// neither duration is written.
void FillSectionTimes(GAMEPROTO_SC_HOST_USER_STAT& stat, CCharacter& character) {
    const int section = GetAISection();
    if (section == 0) {
        character.TouchAction2Time();
        stat.m_AISection[0].m_nDuration = character.m_nAction2Time - character.m_nAction2Start;
    } else if (section == 1) {
        character.TouchActionTime();
        stat.m_AISection[1].m_nDuration = character.m_nActionTime - character.m_nActionStart;
    }
}

/// What the user's clothes give him to ride: the last one counts.
std::uint8_t GetVehicle(const UserInfo& user) {
    std::uint8_t vehicle = 0;
    for (const std::int32_t id : user.aDressItemInfoIndex) {
        const ItemBute* const item = id > 0 ? GetItemBute(static_cast<std::uint32_t>(id)) : nullptr;
        if (!item) continue;
        if (item->GetEffectCode() == kUseGoldSnowboard) vehicle = 1;
        // Tested second, so an item that meets both tests gives 2. A snowboard followed by a
        // special dress gives 2, the reverse order 1.
        if (GetSpecialDressId(item) != -1) vehicle = 2;
    }
    return vehicle;
}

void FillAIMatch(GAMEPROTO_SC_HOST_USER_STAT& stat, const CCharacter& character) {
    const int startLevel = character.m_tScore[kScoreAIStartRound];
    const int level = GetRoomInfo()->nAILevel;
    stat.m_nRevives = static_cast<std::uint8_t>(character.m_nFuncItemUses);
    stat.m_nAIScore = TruncateToInt32(character.m_tScore[kScoreAIKillScore] * 0.1);
    // A start value of 3 and a room level of 10 give 7.
    stat.m_nAIRounds = level - startLevel;
    stat.m_nRunKills = static_cast<std::uint32_t>(character.m_tScore[kScoreRunKills]);
    stat.m_nScore47 = static_cast<std::uint32_t>(character.m_tScore[47]);
    PrintLogMsg(kLogAILevelsOfLeaver, character.GetName(), startLevel, level, stat.m_nAIRounds);
}

void FillRest(GAMEPROTO_SC_HOST_USER_STAT& stat, const CCharacter& character, const UserInfo& user) {
    stat.m_nGoals = static_cast<std::uint16_t>(character.m_tScore[kScoreGoals]);
    stat.m_nGoalPoints = static_cast<std::uint16_t>(character.m_tScore[kScoreGoalPoints]);
    // Whole seconds from milliseconds: 95999 gives 95.
    stat.m_nPlayTime = (g_pServer->Milliseconds() - character.m_nJoinTime) / 1000;
    stat.m_nTripleKills = static_cast<std::uint16_t>(character.m_tScore[kScoreTripleKills]);
    std::ranges::copy(user.szRewardCode, stat.m_RewardCode.begin());
    std::copy_n(character.m_tScore.begin() + 83, stat.m_nScores83.size(), stat.m_nScores83.begin());
}

/// Somebody else may have his slot by now, and those of the last match, whose lines close later, have none in this one.
bool HasResults(const CCharacter& character, const UserInfo& user) {
    // A missing round manager or respawn record doesn't rule him out; a respawn record that isn't
    // in use does.
    const RespawnInfo* const place = g_pRoundMgr ? g_pRoundMgr->GetRespawnInfo(character.tCharacterIndex) : nullptr;
    return user.bInUse && user.nUserNumber == character.m_nUsn && (!place || place->m_bInUse);
}

/// The host player's own line closes when he leaves.
void Send(GAMEPROTO_SC_HOST_USER_STAT& stat, int slot) {
    // Without a host client, or when the host himself leaves, the same record goes straight to the
    // server application.
    if (const HCLIENT host = GetHostClient(); host && slot != g_pSShell->m_nHostSlot)
        SendToClient(Pack(MSG_SC_HOST_USER_STAT, stat), host);
    else
        g_pServer->SendToServerApp(PackImage(AppNotice::UserReport, stat.Image()));
}

}  // namespace

void FillUserEarnings(GAMEPROTO_SC_HOST_USER_STAT& stat, const CCharacter& character, const UserInfo& user) {
    // Set first, even for those who can't earn, since GetGP needs the team for its rate.
    stat.m_nTeam = g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(character.tCharacterIndex);
    if (!CanEarn(character.tCharacterIndex)) {
        const ResumeRecord* const known = FindResumeRecord(character.tCharacterIndex);
        // EP and GP then stay as the caller had them.
        if (!known) return;
        stat.m_nEP = known->nEP;
        stat.m_nGP = known->nGP;
        return;
    }
    stat.m_nEP = GetFinalEP(character, user.nUserNumber);
    stat.m_nGP = GetGP(user, stat.m_nTeam);
}

// Scores come from the character, shots per bag from the user's slot, which ReportLeavingUser sets
// to 0 afterwards.
void FillUserCounters(GAMEPROTO_SC_HOST_USER_STAT& stat, const CCharacter& character, const UserInfo& user) {
    const ScoreBlock& score = character.m_tScore;
    stat.m_nKills = static_cast<std::uint16_t>(score[kScoreKills]);
    stat.m_nDeaths = static_cast<std::uint16_t>(score[kScoreDeaths]);
    stat.m_nHeadDeaths = static_cast<std::uint16_t>(score[kScoreHeadDeaths]);
    stat.m_nUserNumber = user.nUserNumber;
    stat.m_nRoundsWon = static_cast<std::uint8_t>(score[kScoreRoundsWon]);
    stat.m_nRoundsSurvived = static_cast<std::uint8_t>(score[kScoreRoundsSurvived]);
    stat.m_Text3 = user.szText3;
    stat.m_nValue7 = static_cast<std::uint32_t>(user.nValue7);
    for (std::size_t bag = 0; bag < user.tBag.size(); ++bag)
        stat.m_nShotCount[bag] = static_cast<std::uint16_t>(user.tBag[bag].nShotCount);
    for (std::size_t group = 0; group < stat.m_nGroupKills.size(); ++group) {
        // The groups lie in a row from the base index, so group 2 is read at kScoreGroupKills + 2.
        stat.m_nGroupKills[group] = static_cast<std::uint16_t>(score[kScoreGroupKills + group]);
        stat.m_nGroupHeadKills[group] = static_cast<std::uint16_t>(score[kScoreGroupHeadKills + group]);
    }
    stat.m_nBombsPlanted = static_cast<std::uint8_t>(score[kScoreBombsPlanted]);
    stat.m_nBombsExploded = static_cast<std::uint8_t>(score[kScoreBombsExploded]);
    stat.m_nBombsDefused = static_cast<std::uint8_t>(score[kScoreBombsDefused]);
    stat.m_nDamageGiven = static_cast<std::uint16_t>(score[kScoreDamageGiven]);
    stat.m_nTeamKills = static_cast<std::uint8_t>(score[kScoreTeamKills]);
}

void FillUserBelongings(GAMEPROTO_SC_HOST_USER_STAT& stat, const CCharacter& character) {
    // Items beyond kOwnedItemCount are left out, and entries from m_nItemCount on aren't written
    // here.
    const int count = std::min<int>(character.GetInventoryCount(), kOwnedItemCount);
    stat.m_nItemCount = static_cast<std::uint8_t>(count);
    for (int i = 0; i < count; ++i) {
        const OwnedItem& item = character.m_aInventory[i];
        stat.m_nItem[i] = item.nId;
        stat.m_nItemValue[i] = item.nCount;
        stat.m_nItemSerial[i] = static_cast<std::int64_t>(item.nSerial);
        stat.m_nItemExtra[i] = item.nUses;
    }
    for (int i = 0; i < static_cast<int>(stat.m_WeaponUse.size()); ++i) {
        // Three entries to a row: entry 7 asks for GetWeaponUse(2, 1).
        const WeaponUse use = character.GetWeaponUse(i / 3, i % 3);
        stat.m_WeaponUse[i] = {.m_nWeaponId = static_cast<std::int16_t>(use.m_nWeaponId),
                               .m_nKills = static_cast<std::int16_t>(use.m_nKills),
                               .m_nDeaths = use.m_nDeaths};
    }
}

void ReportLeavingUser(CCharacter& character) {
    UserInfo* const record = GetUserInfoSlot(character.tCharacterIndex);
    // Nothing is sent then, and the counters in the slot stay as they are.
    if (!record || g_pSShell->m_bAbnormalState || !HasResults(character, *record)) return;
    const UserInfo& user = *record;
    const bool isAIMatch = IsAIGameType(GetGameType());
    if (const HCLIENT client = GetClientOf(&character)) RuleHook_OnClientExitWorldEx(client, character.tCharacterIndex);

    GAMEPROTO_SC_HOST_USER_STAT stat;
    stat.m_nAIScore = 0;
    // Stands if there is no round manager, since FillUserEarnings is then not called.
    stat.m_nTeam = kNoTeam;
    if (g_pRoundMgr) {
        FillUserEarnings(stat, character, user);
        // Written even when CanEarn says no, unlike a newly calculated final EP.
        stat.m_nBasicEP = static_cast<std::uint16_t>(GetBasicEP(character, user.nUserNumber));
        if (isAIMatch)
            PrintLogMsg(kLogAIPointsOfLeaver, character.GetName(), GetAIKillScore(character),
                        g_pRoundMgr->m_EPMgr.LogUserEP(user.nUserNumber), stat.m_nEP);
    }
    if (isAIMatch) {
        if (g_pAIServerObjectManager) g_pAIServerObjectManager->ForgetTarget(&character);
        FillSectionTimes(stat, character);
        stat.m_nVehicle = GetVehicle(user);
    } else {
        stat.m_nAIValue2 = 0;
    }
    FillUserCounters(stat, character, user);
    stat.m_nTookPart = character.m_tMatchRecord.m_bTookPart;

    // What comes after the rule is not for it to change.
    RuleHook_OnClientExitWorld(stat, &character);
    if (isAIMatch) FillAIMatch(stat, character);
    FillUserBelongings(stat, character);
    FillRest(stat, character, user);
    FillAI3LeaveReport(character, stat);
    Send(stat, character.tCharacterIndex);
    for (WeaponBag& bag : record->tBag) bag.nShotCount = 0;  // he may come back
    // FillRest has copied it; emptied so that a second report from this slot doesn't carry it
    // again.
    record->szRewardCode = {};
    RememberLeaver(character);
    ForgetResumedUser(user.nUserNumber);  // what he had reached on another server is reported, too
}
