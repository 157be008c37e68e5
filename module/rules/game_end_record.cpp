/*
 * Fills the slots of the game end report, one player at a time. FillReportSlot is the way in: it
 * takes a player's data from his character, or from his resume record if there is no character to
 * report, and leaves an unused slot alone. Names and weapon kills come from the user entry,
 * counters from the character, and earnings from the books of the match or, in the AI modes, from
 * separate calculations. ClearReportedShots changes the user entries and therefore has to wait
 * until the slots are filled.
 */
#include "rules/game_end_record.h"

#include "character/character_mgr.h"
#include "player/player_obj.h"
#include "protocol/game_end.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/rewards.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

// The float is widened to double and lies slightly above 1.35, so 100 points become a little more
// than 135.
constexpr double kGhostMatchRate = 1.35f;

/// Takes the entries of a score block from `first` on.
template <class T, std::size_t kCount>
void CopyScores(const ScoreBlock& score, int first, std::array<T, kCount>& out) {
    // The size of the destination decides how many entries are taken, so first plus that size must
    // stay within the score block.
    std::transform(score.begin() + first, score.begin() + first + kCount, out.begin(),
                   [](std::int32_t value) { return static_cast<T>(value); });
}

void FillItems(GameEndImage& report, int slot, const CCharacter& character) {
    // Limited on both sides: by what he owns and by the room in the report. Entries beyond that
    // stay as they were.
    const int count = std::min(character.GetInventoryCount(), kOwnedItemCount);
    for (int i = 0; i < count; ++i) {
        const OwnedItem& item = character.m_aInventory[i];
        report.m_nClientItem[slot][i] = static_cast<std::uint16_t>(item.nId);
        report.m_nItem[slot][i] = item.nId;
        report.m_nItemSerial[slot][i] = static_cast<std::int64_t>(item.nSerial);
        report.m_nItemExtra[slot][i] = item.nUses;
    }
}

void FillWeaponUse(GameEndImage& report, int slot, const CCharacter& character) {
    // The report has one flat list with three weapons to a bag: entry 7 is bag 2, weapon 1.
    for (int i = 0; i < static_cast<int>(report.m_WeaponUse[slot].size()); ++i) {
        const WeaponUse use = character.GetWeaponUse(i / 3, i % 3);
        report.m_WeaponUse[slot][i] = {.m_nWeaponId = static_cast<std::int16_t>(use.m_nWeaponId),
                                       .m_nKills = static_cast<std::int16_t>(use.m_nKills),
                                       .m_nDeaths = use.m_nDeaths};
    }
}

void FillAwards(GameEndImage& report, int slot, const CCharacter& character) {
    const auto& count = character.m_anAwardKind;  // the record has an order of its own
    report.m_nAwards[slot] = static_cast<std::uint16_t>(character.m_nAwardCount);
    report.m_nAwardReward[slot] = character.m_nAwardReward;
    // The position in this list is the meaning of the entry. Kind 5 goes to entry 1 and kind 8 to
    // entry 6, while count[0] isn't passed on.
    report.m_nAwardKinds[slot] = {count[1], count[5], count[2], count[3],  count[4],
                                  count[6], count[8], count[7], count[10], count[9]};
}

// Both lists are filled by position, so a total that is moved or inserted shifts the meaning of
// those after it.
void FillRoundTotals(ReportedRoundTotals& report, const RoundTotals& totals) {
    report.m_nCounts1 = {totals.m_nKilledLast,   totals.m_nAceKills,    totals.m_nManyAssists,
                         totals.m_nRevengeKills, totals.m_nPlantedBomb, totals.m_nDefusedBomb};
    report.m_nDamageDealt = totals.m_nDamageDealt;
    report.m_nCounts2 = {totals.m_nFirstPlaces, totals.m_nNextPlaces, totals.m_nMultiKills, totals.m_nTripleKills,
                         totals.m_nQuadKills,   totals.m_nFiveKills,  totals.m_nSixKills};
}

void FillAIMatch(GameEndImage& report, int slot, const CCharacter& character) {
    const ScoreBlock& score = character.m_tScore;
    // The levels he took part in: a start at 3 and a room level of 8 give 5 rounds.
    const int start = score[kScoreAIStartRound], end = GetRoomInfo()->nAILevel;
    report.m_nAIReward[slot] = CalcGameEndPointRewardDelta(score[kScoreAIKills], score[kScoreAIKillScore]);
    report.m_nAIRounds[slot] = static_cast<std::uint16_t>(end - start);
    report.m_nRunKills[slot] = static_cast<std::uint32_t>(score[kScoreRunKills]);
    PrintLogMsg(kLogAILevelsAtEnd, character.GetName(), start, end, end - start);

    const auto section = [](std::uint32_t begun, std::uint32_t left, int deaths, int damage) {
        // A start later than the end means that he is still in the section. Begun at 5000 and left
        // at 0, with the clock at 65000, gives 60000 ms. If both are 0 he never entered, and the
        // duration stays 0.
        if (left < begun) left = g_pServer->Milliseconds();  // the match ends in this section
        return ReportedAISectionPlayer{.m_nDuration = left - begun,
                                       .m_nDeaths = static_cast<std::uint8_t>(deaths),
                                       .m_nDamage = static_cast<std::uint32_t>(damage)};
    };
    // The two sections are stored crosswise: the times with a 2 in their names belong to section
    // 0, the others to section 1.
    report.m_AISectionPlayer[0][slot] =
        section(character.m_nAction2Start, character.m_nAction2Time, score[kScoreAIDeaths30], score[kScoreAIDamage30]);
    report.m_AISectionPlayer[1][slot] =
        section(character.m_nActionStart, character.m_nActionTime, score[kScoreAIDeaths31], score[kScoreAIDamage31]);
}

std::int16_t GetGP(const UserInfo& user, std::uint8_t team) {
    const int award = g_pRoundMgr->m_GPAwardTable.Get(user.nUserNumber);
    // The rate applies to team 0 alone, and just in these ghost matches; elsewhere the amount from
    // the table goes out as it is.
    const bool isRated = team == 0 && (GetGameType() == kGameTypeGhostMatch || IsGhostMatchVariant11());
    return isRated ? TruncateToInt16(static_cast<double>(award) * GetAcquireGPBLRate())
                   : static_cast<std::int16_t>(award);
}

/// What he had earned on another server.
void FillResumedEarnings(GameEndImage& report, int slot, const ResumeRecord& record) {
    report.m_nEP[slot] = static_cast<std::int16_t>(record.nEP);
    report.m_nGP[slot] = static_cast<std::int16_t>(record.nGP);
}

// For a user who is in the room without a character to report. His counters come from the record
// made on the other server.
void FillResumedUser(GameEndImage& report, int slot, const UserInfo& user, const ResumeRecord& record) {
    FillReportUser(report, slot, user);
    // Has to follow FillReportUser, which has just written them; left in, they would be booked
    // twice.
    report.m_WeaponKills[slot] = {};  // those were booked when he left
    // Converts the entries for the 16-bit fields; 4 and 6 are taken as they are, and entry 3 isn't
    // reported.
    const auto score = [&](int entry) { return static_cast<std::uint16_t>(record.anScore[entry]); };
    report.m_nKills[slot] = score(0);
    report.m_nDeaths[slot] = score(1);
    report.m_nHeadDeaths[slot] = score(2);
    report.m_nRoundsWon[slot] = record.anScore[4];
    report.m_nHeadKills[slot] = score(5);
    report.m_nRoundsSurvived[slot] = record.anScore[6];
    // Taken from the slot number, whereas a player with a character gets his team from the team
    // table.
    report.m_nTeam[slot] = TeamOfSlot(slot);
    if (!user.bComputer) FillResumedEarnings(report, slot, record);
}

}  // namespace

// Needs the user entry and no character, which is why it serves resumed users too.
void FillReportUser(GameEndImage& report, int slot, const UserInfo& user) {
    report.m_Name[slot] = user.szUserCharname;
    report.m_nUserNumber[slot] = user.nUserNumber;
    report.m_Text3[slot] = user.szText3;
    report.m_nValue7[slot] = static_cast<std::uint32_t>(user.nValue7);
    for (int bag = 0; bag < kBagCount; ++bag) {
        report.m_nShotCount[slot][bag] = static_cast<std::uint16_t>(user.tBag[bag].nShotCount);
        for (int weapon = 0; weapon < 3; ++weapon) {
            const WeaponKillRecord& kills = user.tWeaponKill[bag][weapon];
            report.m_WeaponKills[slot][bag][weapon] = {kills.nSerial, kills.nKills};
        }
    }
}

void FillReportCounters(GameEndImage& report, int slot, const CCharacter& character) {
    const ScoreBlock& score = character.m_tScore;
    // Stores a value in this slot, converted to the element type of the field. Indexing yields a
    // reference, which must be removed before the type can be used in the cast.
    const auto put = [&](auto& field, std::int32_t value) {
        field[slot] = static_cast<std::remove_reference_t<decltype(field[slot])>>(value);
    };
    put(report.m_nKills, score[kScoreKills]);
    put(report.m_nDeaths, score[kScoreDeaths]);
    put(report.m_nHeadDeaths, score[kScoreHeadDeaths]);
    put(report.m_nHeadKills, score[kScoreHeadKills]);
    put(report.m_nRoundsWon, score[kScoreRoundsWon]);
    put(report.m_nRoundsSurvived, score[kScoreRoundsSurvived]);
    CopyScores(score, kScoreGroupKills, report.m_nGroupKills[slot]);
    CopyScores(score, kScoreGroupHeadKills, report.m_nGroupHeadKills[slot]);
    put(report.m_nBombsPlanted, score[kScoreBombsPlanted]);
    put(report.m_nBombsExploded, score[kScoreBombsExploded]);
    put(report.m_nBombsDefused, score[kScoreBombsDefused]);
    put(report.m_nDamageGiven, score[kScoreDamageGiven]);
    put(report.m_nTeamKills, score[kScoreTeamKills]);
    put(report.m_nScore35, score[35]);
    put(report.m_nStreakKills, score[kScoreStreakKills]);
    put(report.m_nLongStreaks, score[kScoreLongStreaks]);
    put(report.m_nShotsHit, static_cast<std::int32_t>(character.m_nShotHitCount));
    // Whole percent, rounded down: 7 hits of 20 shots give 35, 1 of 3 gives 33. The product is
    // formed in 64 bits so that it can't overflow, and without shots there is no division.
    if (character.m_nShotCount != 0)
        report.m_nAccuracy[slot] =
            static_cast<std::uint16_t>(std::uint64_t{character.m_nShotHitCount} * 100 / character.m_nShotCount);
    put(report.m_nScore43, score[kScoreHumanWins]);
    put(report.m_nScore70, score[70]);
    put(report.m_nGoals, score[kScoreGoals]);
    put(report.m_nGoalPoints, score[kScoreGoalPoints]);
    put(report.m_nTripleKills, score[kScoreTripleKills]);
    put(report.m_nAssists, score[kScoreAssists]);
    report.m_nFiveKillSurvivals[slot] = character.m_nFiveKillSurvivals;
    report.m_nPlayTime[slot] = (g_pServer->Milliseconds() - character.m_nJoinTime) / 1000;
    // Other kinds of character have no ghost kills, and their fields stay untouched. The same
    // count goes into two fields, each in its own type.
    if (const auto* const player = dynamic_cast<const CPlayerObj*>(&character)) {
        put(report.m_nGhostKills, player->m_nGhostMatchKills);
        put(report.m_nGhostKills32, player->m_nGhostMatchKills);
    }
    FillItems(report, slot, character);
    FillWeaponUse(report, slot, character);
    FillAwards(report, slot, character);
    FillRoundTotals(report.m_RoundTotals[slot], character.m_tRoundTotals);
}

void FillReportEarnings(GameEndImage& report, int slot, const CCharacter& character, const UserInfo& user) {
    // Whoever can't earn here still gets what he brought from another server; without a resume
    // record his earnings aren't written.
    if (!CanEarn(slot)) {
        if (const ResumeRecord* const known = FindResumeRecord(slot)) FillResumedEarnings(report, slot, *known);
        return;
    }
    const int number = user.nUserNumber;
    // The AI modes don't use the EP and GP books: EP follow from the kills, GP from the time since
    // he joined.
    if (IsAIGameType(GetGameType())) {
        const int kills = character.m_tScore[kScoreAIKills];
        report.m_nEP[slot] = CalcGameEndEP(number, kills);
        report.m_nBasicEP[slot] = CalcGameEndPoints2(number, kills, true);
        report.m_nGP[slot] = CalcPlayTimeReward(user.fJoinTime);
        return;
    }
    CEPMgr& book = g_pRoundMgr->m_EPMgr;
    const double rate = IsGhostGameType(GetGameType()) ? kGhostMatchRate : 1;
    // LogUserEP also writes to the log, so it should be called once per report. In ghost modes 200
    // EP become 270; the basic EP get the same rate, but GP have their own in GetGP.
    report.m_nEP[slot] = TruncateToInt16(static_cast<std::int16_t>(book.LogUserEP(number)) * rate);
    report.m_nBasicEP[slot] = TruncateToInt16(book.GetUserBasicEP(number) * rate);
    report.m_nGP[slot] = GetGP(user, g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(static_cast<std::uint8_t>(slot)));
}

const CCharacter* FindReportedCharacter(int slot) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    const UserInfo* const user = GetPresentUser(slot);
    // True for a character that must be held back: a person's, whose user number differs from that
    // of the user now in the slot. The return below turns it into null, so nobody is credited with
    // another's counters. Computer players, and slots without a present user, aren't compared.
    const bool isReported =
        character && !character->IsComputerPlayer() && user && character->m_nUsn != user->nUserNumber;
    return isReported ? nullptr : character;
}

std::uint8_t FindReportedBestPlayer() {
    if (GetGameType() == kGameTypeEscape) return kNoPlayer;
    std::uint8_t bestPlayer = kNoPlayer;
    std::int64_t best = 0;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const auto* const player = dynamic_cast<const CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot));
        if (!player || !player->IsPlayingPerson()) continue;
        // Damage per life, in whole numbers: 1000 damage with 3 deaths rate 250. The added 1
        // avoids a division by zero, and the 64 bits keep it from overflowing.
        const std::int64_t rating = player->m_nDamageDealt / (std::int64_t{player->m_tScore[kScoreDeaths]} + 1);
        // A tie goes to the lower slot. Since the best starts at 0, a player without damage is
        // never chosen, and the answer can be kNoPlayer.
        if (rating <= best) continue;
        best = rating;
        bestPlayer = slot;
    }
    return bestPlayer;
}

// The slot must have a user entry, which is read without a check for null. Computer players get
// counters and a team but no earnings.
void FillReportSlot(GameEndImage& report, int slot) {
    const UserInfo& user = *GetUserInfoSlot(slot);
    if (!user.bInUse) return;
    const CCharacter* const character = FindReportedCharacter(slot);
    if (!character) {
        if (const ResumeRecord* const record = FindResumeRecord(slot)) FillResumedUser(report, slot, user, *record);
        return;
    }

    FillReportUser(report, slot, user);
    FillReportCounters(report, slot, *character);
    if (!user.bComputer) FillReportEarnings(report, slot, *character, user);
    report.m_nTeam[slot] = g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(static_cast<std::uint8_t>(slot));
    // The report is ordered by code first and then by slot, the other way round from the user's
    // own list.
    for (std::size_t i = 0; i < report.m_RewardCode.size(); ++i) report.m_RewardCode[i][slot] = user.szRewardCode[i];
    if (IsZeda4GameType(GetGameType()))
        report.m_nModeScore[slot] = static_cast<std::uint16_t>(character->m_tScore[kScoreMode]);
    if (IsAIGameType(GetGameType())) FillAIMatch(report, slot, *character);
}

// Prints the kills already in the report and changes nothing. The name appears just when a user is
// given.
void LogReportedWeaponKills(const GameEndImage& report, int slot, const UserInfo* user) {
    const std::string name = user ? "name " + user->szUserCharname + " " : "";
    for (int bag = 0; bag < kBagCount; ++bag)
        for (int weapon = 0; weapon < 3; ++weapon) {
            const ReportedWeaponKills kills = report.m_WeaponKills[slot][bag][weapon];
            // An entry without a serial number belongs to no weapon and isn't logged.
            if (kills.m_nSerial == 0) continue;
            PrintLog(PrintLevel::Information, "protoSCGameEnd %sSack %d throw %d, inventory_srl srl %I64d, kill %d",
                     name, bag, weapon, std::uint64_t{kills.m_nSerial}, std::uint32_t{kills.m_nKills});
        }
}

// Starts the shots of each bag anew once they are in the report, so that the next one doesn't
// contain them again. The user number must match: someone whose data isn't in this slot of the
// report keeps his count.
void ClearReportedShots(const GameEndImage& report) {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (UserInfo& user = *GetUserInfoSlot(slot); user.bInUse && user.nUserNumber == report.m_nUserNumber[slot])
            for (WeaponBag& bag : user.tBag) bag.nShotCount = 0;
}
