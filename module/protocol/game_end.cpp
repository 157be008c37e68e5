/*
 * Lays out the report of a finished match. Reading, writing and printing all run through the one
 * GAMEPROTO_SS_GAMEEND::Fields, so that order and widths are stated once. It calls the helpers
 * group by group, some of them once for each player slot, and they work directly on the report.
 * Nothing marks where a group begins, so one field too many or too few garbles all that follows.
 * NewGameEndReport makes the report to be filled: zero throughout the image, but for three fields
 * that keep their usual values.
 */
#include "protocol/game_end.h"

namespace {

/// The clients never hear of less than 0.
template <class Archive>
void Earned(Archive& ar, std::int16_t& value) {
    // Works on a copy, so that sending or printing a report leaves its real value alone: -30 goes
    // out as 0, but is still -30 in the report afterwards.
    std::int16_t earned = std::max<std::int16_t>(value, 0);
    ar.Bits(earned, 16);
    // Only a reader has something new to store.
    if constexpr (Archive::kReads) value = earned;
}

// The groups of fields, in the order in which they travel.

template <class Archive>
void TeamResults(Archive& ar, GameEndImage& report) {
    ar.Flag(report.m_bRoomFlag);
    ar.Bits(report.m_nTeamCount, 8);
    // A reader has just received the count, so it loops as often as the writer did. The cap
    // applies to both in the same way: the count travels as it is, but no more than kMaxPlayers
    // wins follow. With 2 teams that is 32 bits, with 0 nothing.
    for (int team = 0; team < std::min<int>(report.m_nTeamCount, kMaxPlayers); ++team)
        ar.Bits(report.m_nWins[team], 16);
    ar.Bits(report.m_nCharacterCount, 8);
}

// Runs for empty slots too. A player's place in the message is therefore the slot number, and no
// number has to be sent.
template <class Archive>
void PlayerResults(Archive& ar, GameEndImage& report, int slot) {
    TextField(ar, report.m_Name[slot]);
    ar.Bits(report.m_nKills[slot], 16);
    ar.Bits(report.m_nDeaths[slot], 16);
    ar.Bits(report.m_nHeadDeaths[slot], 16);
    ar.Bits(report.m_nModeScore[slot], 16);
    ar.Bits(report.m_nHeadKills[slot], 16);
    // EP, GP and the basic EP below can be negative in the report, so they go through Earned; the
    // other numbers are sent as they stand.
    Earned(ar, report.m_nEP[slot]);
    Earned(ar, report.m_nGP[slot]);
    ar.Bits(report.m_nTeam[slot], 8);
    ar.Bits(report.m_nPlayTime[slot], 32);
    Earned(ar, report.m_nBasicEP[slot]);
    ar.Bits(report.m_nBotKills[slot], 16);
    ar.Bits(report.m_nDeathsByBots[slot], 16);
}

template <class Archive>
void MatchResult(Archive& ar, GameEndImage& report) {
    ar.Bits(report.m_nEndReason, 8);
    ar.Bits(report.m_nWinner, 8);
    ar.Bits(report.m_nWinnerScore, 8);
    ar.Bits(report.m_nLoserScore, 8);
    AllBits(ar, report.m_nObjectives, 16);
}

// A second pass over the slots, after the match result. What belongs to one player is thus spread
// over several places in the message and can't be read in one piece.
template <class Archive>
void UserOfSlot(Archive& ar, GameEndImage& report, int slot) {
    ar.Bits(report.m_nUserNumber[slot], 32);
    ar.Bits(report.m_nRoundsWon[slot], 8);
    ar.Bits(report.m_nRoundsSurvived[slot], 8);
    TextField(ar, report.m_Text3[slot]);
    ar.Bits(report.m_nValue7[slot], 32);
}

template <class Archive>
void Honours(Archive& ar, GameEndImage& report) {
    AllBits(ar, report.m_nRoundEndReasons, 8);
    ar.Bits(report.m_nBestPlayer, 8);
    ar.Flag(report.m_bBestPlayerAwarded);
    ar.Bits(report.m_nDecidingKiller, 8);
    ar.Bits(report.m_nFirstKillState, 32);
    ar.Bits(report.m_nFirstKiller, 8);
    // When reading, the second value overwrites the first, so both have to be the same.
    ar.Bits(report.m_nFirstKiller, 8);  // the clients expect it twice
}

template <class Archive>
void PlayerBooks(Archive& ar, GameEndImage& report, int slot) {
    // Kills and head kills alternate within each group. The 11 groups take 11 x 2 x 16 = 352 bits
    // for each player.
    for (int group = 0; group < 11; ++group) {
        ar.Bits(report.m_nGroupKills[slot][group], 16);
        ar.Bits(report.m_nGroupHeadKills[slot][group], 16);
    }
    ar.Bits(report.m_nBombsPlanted[slot], 8);
    ar.Bits(report.m_nBombsExploded[slot], 8);
    ar.Bits(report.m_nBombsDefused[slot], 8);
    ar.Bits(report.m_nDamageGiven[slot], 16);
    ar.Bits(report.m_nTeamKills[slot], 8);
    ar.Bits(report.m_nScore35[slot], 16);
    ar.Bits(report.m_nStreakKills[slot], 16);
    ar.Bits(report.m_nShotsHit[slot], 16);
    ar.Bits(report.m_nLongStreaks[slot], 16);
    ar.Bits(report.m_nResult6[slot], 16);
    ar.Bits(report.m_nAccuracy[slot], 16);
    AllBits(ar, report.m_nClientItem[slot], 16);
    ar.Bits(report.m_nScore70[slot], 16);
    // Being inside the pass over the slots, it is sent kMaxPlayers times; a reader ends up with
    // the one from the last slot.
    ar.Bits(report.m_nMatchValue, 32);  // the same one for every player
    ar.Bits(report.m_nGoals[slot], 16);
    ar.Bits(report.m_nGoalPoints[slot], 16);
    ar.Bits(report.m_nTripleKills[slot], 16);
    // The outer index is the sort of code and the inner one the slot, so this takes one code of
    // each sort for the player at hand.
    for (auto& codes : report.m_RewardCode) TextField(ar, codes[slot]);
    ar.Bits(report.m_nAIReward[slot], 32);
    ar.Bits(report.m_nAIRounds[slot], 16);
    ar.Bits(report.m_nRunKills[slot], 32);
    ar.Bits(report.m_nBattlePoints[slot], 32);
    ar.Bits(report.m_nStreaks[slot], 16);
}

template <class Archive>
void AIMatch(Archive& ar, GameEndImage& report) {
    // Binds references, so that what is read lands in the report. It needs exactly two sections:
    // with a third, this line no longer compiles.
    auto& [first, second] = report.m_AISection;
    ar.Bits(report.m_nAIResultFlags, 32);
    // The sections alternate field by field, with values of the whole match in between, so a loop
    // over the sections would give another layout.
    ar.Bits(first.m_nPlayers, 8);
    ar.Bits(second.m_nPlayers, 8);
    ar.Bits(report.m_nLevelWeapons, 8);
    ar.Bits(first.m_nDeaths, 8);
    ar.Bits(second.m_nDeaths, 8);
    ar.Bits(first.m_nDuration, 32);
    ar.Bits(second.m_nDuration, 32);
    ar.Bits(report.m_nBiggestHit, 16);
    ar.Bits(report.m_nBiggestHitWeapon, 16);
    ar.Bits(report.m_nBossHealth, 8);
    AllBits(ar, report.m_nBossHealthTime, 32);
    ar.Bits(report.m_nAIResult, 8);
    ar.Bits(report.m_nAILevel, 16);
    AllBits(ar, report.m_nAIStatCounter, 16);
}

template <class Archive>
void WavePlayer(Archive& ar, GameEndImage& report, int slot) {
    ar.Bits(report.m_nWaveAssists[slot], 16);
    ar.Bits(report.m_nWaveLevel[slot], 16);
    ar.Bits(report.m_nWaveValue[slot], 32);
    ar.Bits(report.m_nWaveMinutes[slot], 16);
    ar.Bits(report.m_nWaveBombers[slot], 32);
    ar.Bits(report.m_nWaveTurrets[slot], 32);
    ar.Bits(report.m_nWaveFirstDeath[slot], 32);
    ar.Bits(report.m_nTechCardType[slot], 8);
    ar.Bits(report.m_nAirStrikeCalls[slot], 8);
}

template <class Archive>
void WaveTeams(Archive& ar, GameEndImage& report) {
    ar.Bits(report.m_nFirstDeath, 32);
    // Two teams are fixed here; the team count sent at the start has no say in it.
    for (int team = 0; team < 2; ++team) {
        ar.Bits(report.m_nRejoinCount[team], 8);
        ar.Bits(report.m_nMortarCreeps[team], 8);
        ar.Bits(report.m_nBuffCreeps[team], 8);
    }
}

template <class Archive>
void AISectionPlayers(Archive& ar, GameEndImage& report) {
    // All players of one section come before the next section. Each player takes 32 + 8 + 32 = 72
    // bits.
    for (auto& section : report.m_AISectionPlayer)
        for (ReportedAISectionPlayer& player : section) {
            ar.Bits(player.m_nDuration, 32);
            ar.Bits(player.m_nDeaths, 8);
            ar.Bits(player.m_nDamage, 32);
        }
}

template <class Archive>
void AI2Match(Archive& ar, GameEndImage& report) {
    AllBits(ar, report.m_nPurchases, 8);
    AllBits(ar, report.m_nAI2Rank, 32);
    for (std::uint8_t& vehicle : report.m_nVehicle) {
        // Only whether there is a special vehicle goes out, not which one: a 3 is sent as true and
        // arrives as 1. The local copy keeps the 3 in the sender's report.
        bool isSpecial = vehicle != 0;
        ar.Flag(isSpecial);
        if constexpr (Archive::kReads) vehicle = isSpecial;
    }
    ar.Bits(report.m_nModeUserNumber, 32);
    AllBits(ar, report.m_nAI2ClearTime, 32);
}

template <class Archive>
void KingsMatch(Archive& ar, GameEndImage& report) {
    ar.Bits(report.m_nKing, 32);
    ar.Bits(report.m_nRunnerUp, 32);
    ar.Bits(report.m_nMissions, 16);
    ar.Bits(report.m_nCommanders, 16);
    // No count is sent with the missions, so the size of the array is part of the layout.
    for (ReportedKingsMission& mission : report.m_KingsMission) {
        ar.Bits(mission.m_nCard, 16);
        ar.Bits(mission.m_nSucceeded, 8);
        ar.Bits(mission.m_nFailed, 8);
    }
    // Unlike the groups with a slot parameter, this one loops over the slots itself, because the
    // values of the whole match have to come first.
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        ar.Flag(report.m_bWasKing[slot]);
        ar.Flag(report.m_bWasCandidate[slot]);
        ar.Bits(report.m_nWasCommander[slot], 16);
        ar.Bits(report.m_nMissionSuccess[slot], 16);
        ar.Bits(report.m_nMissionsFollowed[slot], 16);
        ar.Bits(report.m_nFollowerSuccess[slot], 16);
        ar.Bits(report.m_nBlockedChallenges[slot], 16);
        ar.Bits(report.m_nKingsPoints[slot], 32);
    }
}

template <class Archive>
void TaggingMatch(Archive& ar, GameEndImage& report) {
    // A team's values and rounds stay together, and the totals follow after the last team.
    for (ReportedTaggingTeam& team : report.m_TaggingTeam) {
        ar.Bits(team.m_nValue1, 16);
        ar.Bits(team.m_nValue2, 8);
        ar.Bits(team.m_nValue3, 16);
        AllBits(ar, team.m_nRounds, 8);
    }
    ar.Bits(report.m_nKnockDowns, 16);
    ar.Bits(report.m_nRescues, 16);
    ar.Bits(report.m_nDraws, 16);
    ar.Bits(report.m_nTaggingRounds, 16);
    AllBits(ar, report.m_nGPSPickUps, 8);
    AllBits(ar, report.m_nBombRuns, 8);
    AllBits(ar, report.m_nTaggingScore, 8);
}

template <class Archive>
void BigHeadMatch(Archive& ar, GameEndImage& report) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        ar.Bits(report.m_nBigHeadKills[slot], 16);
        ar.Bits(report.m_nBigHeadsKilled[slot], 16);
        ar.Bits(report.m_nBigHeadPoints[slot], 16);
        AllBits(ar, report.m_nBigHeadDeaths[slot], 8);
    }
    // Each of the 4 shows is sent as a whole: its times, its team, then its players. The player
    // array has the show as its second index, so the inner loop picks one column of it.
    for (int show = 0; show < 4; ++show) {
        AllBits(ar, report.m_nShowTime[show], 8);
        ar.Bits(report.m_nShowTimeTeam[show], 8);
        for (auto& players : report.m_nShowTimePlayers) ar.Bits(players[show], 8);
    }
    AllBits(ar, report.m_nBigHeadAward, 32);
}

template <class Archive>
void AI3Match(Archive& ar, GameEndImage& report) {
    // The rows of each table go one after another, and a table is finished before the next one
    // starts.
    for (auto& boxes : report.m_nGradedBox) AllBits(ar, boxes, 8);
    for (auto& boxes : report.m_bChanceBox) AllFlags(ar, boxes);
    for (auto& chances : report.m_nExtraChance) AllBits(ar, chances, 8);
    AllBits(ar, report.m_nDefenceWeaponUses, 8);
    AllBits(ar, report.m_nDefenceWeapons, 16);
}

template <class Archive>
void TotalsOfPlayer(Archive& ar, ReportedRoundTotals& totals) {
    // The damage sits between the two sets of counts, which is why they can't be sent as one.
    AllBits(ar, totals.m_nCounts1, 16);
    ar.Bits(totals.m_nDamageDealt, 16);
    AllBits(ar, totals.m_nCounts2, 16);
}

}  // namespace

// Defined here and not in the header, so other sources can use it only for the archives that are
// instantiated below.
template <class Archive>
void GAMEPROTO_SS_GAMEEND::Fields(Archive& ar) {
    // Hands every slot to one helper, in rising order. The helpers are templates passed as values,
    // so their archive has to be named at each call; it can't be deduced.
    const auto forEachSlot = [&](auto fields) {
        for (int slot = 0; slot < kMaxPlayers; ++slot) fields(ar, *this, slot);
    };

    TeamResults(ar, *this);
    forEachSlot(PlayerResults<Archive>);
    MatchResult(ar, *this);
    forEachSlot(UserOfSlot<Archive>);
    Honours(ar, *this);
    for (auto& shots : m_nShotCount) AllBits(ar, shots, 16);
    forEachSlot(PlayerBooks<Archive>);
    AIMatch(ar, *this);
    forEachSlot(WavePlayer<Archive>);
    WaveTeams(ar, *this);
    AllBits(ar, m_nScore43, 32);
    for (ReportedWaveStats& stats : m_WaveStats) stats.Fields(ar);
    AISectionPlayers(ar, *this);
    AllBits(ar, m_nTotalPoints, 32);
    ar.Bits(m_nOutcome, 8);
    for (auto& events : m_nBattleEvents) AllBits(ar, events, 16);
    AI2Match(ar, *this);
    // Two levels of arrays go out in full, unused entries included.
    for (auto& weapons : m_WeaponUse)
        for (ReportedWeaponUse& use : weapons) use.Fields(ar);
    AllBits(ar, m_nPickupScore, 32);
    AllBits(ar, m_nPickedUp, 16);
    AllBits(ar, m_nStolen, 16);
    AllBits(ar, m_nWireBombRounds, 8);
    KingsMatch(ar, *this);
    AllBits(ar, m_nTeamCounter, 8);
    TaggingMatch(ar, *this);
    AllBits(ar, m_nZeda4Stats, 16);
    AllBits(ar, m_nParasitesRemoved, 16);
    ar.Bits(m_nRuleValue, 16);
    BigHeadMatch(ar, *this);
    AI3Match(ar, *this);
    // The slot is the outer loop here although it is the second index: each player's coins of all
    // sorts stand together.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        for (auto& coins : m_nCoins) ar.Bits(coins[slot], 16);
    ar.Bits(m_nCoinScore, 32);
    AllBits(ar, m_nAssists, 16);
    AllBits(ar, m_nAwards, 16);
    AllBits(ar, m_nAwardReward, 32);
    for (auto& counts : m_nAwardKinds) AllBits(ar, counts, 16);
    for (ReportedRoundTotals& totals : m_RoundTotals) TotalsOfPlayer(ar, totals);
    AllBits(ar, m_nEscapeEvents, 8);
    // Kept apart from the loop below on purpose of the layout: all kills and escapes come before
    // the first master level, so the two loops can't be merged.
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        ar.Bits(m_nVIPKills[slot], 32);
        ar.Bits(m_nEscapes[slot], 32);
    }
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        ar.Bits(m_nMasterLevel[slot], 32);
        ar.Flag(m_bMasterFirst[slot]);
    }
    ar.Bits(m_nMaster, 32);
}

// The linker finds Fields for these three archives alone; a further kind of archive needs its own
// line here.
template void GAMEPROTO_SS_GAMEEND::Fields(FieldReader&);
template void GAMEPROTO_SS_GAMEEND::Fields(FieldWriter&);
template void GAMEPROTO_SS_GAMEEND::Fields(FieldPrinter&);

// The caller owns the report. It lives on the heap, and each call gives a new one.
std::unique_ptr<GAMEPROTO_SS_GAMEEND> NewGameEndReport() {
    auto report = std::make_unique<GAMEPROTO_SS_GAMEEND>();
    // Holds what the member initialisers give, to be fetched from after the report has been
    // cleared.
    const GameEndImage usual;
    // Overwrites the whole image with zero bytes, including members whose initialisers say
    // otherwise. The cast limits this to the GameEndImage part of the message. std::bit_cast
    // compiles only while that type is trivially copyable, so a std::string or similar member
    // can't be added to it.
    static_cast<GameEndImage&>(*report) = std::bit_cast<GameEndImage>(std::array<std::byte, sizeof(GameEndImage)>{});
    // Has to come after the clearing, which would wipe these three again. A new field whose usual
    // value isn't 0 needs a line here as well.
    report->m_nUserNumber = usual.m_nUserNumber;
    report->m_nItem = usual.m_nItem;
    report->m_nItemSerial = usual.m_nItemSerial;
    return report;
}
