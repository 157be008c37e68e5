// How a match went. The clients draw their result screens from it, and the server application books every player's
// results. Whoever ends a match fills the fields that it knows; all others stay as they begin.
#pragma once

#include "protocol/message_class.h"
#include "protocol/record_image.h"

#include <memory>

/// What a weapon that a user has brought along has killed. The server application knows the weapon by its serial.
struct [[gnu::packed]] ReportedWeaponKills {
    std::uint64_t m_nSerial = 0;
    std::uint32_t m_nKills = 0;
};

/// Two levels of an AI match are reported by themselves.
struct ReportedAISection {
    std::uint8_t m_nNumber = 0;
    std::uint8_t m_nPlayers = 0;
    ImageGap<2> m_Gap1{};
    std::uint32_t m_nDuration = 0;  ///< milliseconds
    std::uint8_t m_nDeaths = 0;
    std::uint8_t m_nFunctionItems = 0;
    ImageGap<2> m_Gap2{};
};

/// A player's part in one of them.
struct ReportedAISectionPlayer {
    std::uint32_t m_nDuration = 0;  ///< milliseconds
    std::uint8_t m_nDeaths = 0;
    ImageGap<3> m_Gap{};
    std::uint32_t m_nDamage = 0;
};

struct ReportedKingsMission {
    std::uint16_t m_nCard = 0;
    std::uint8_t m_nSucceeded = 0;
    std::uint8_t m_nFailed = 0;
};

/// A team's rounds in the tagging mode.
struct ReportedTaggingTeam {
    std::uint16_t m_nValue1 = 0;
    std::uint8_t m_nValue2 = 0;
    ImageGap<1> m_Gap1{};
    std::uint16_t m_nValue3 = 0;
    std::array<std::uint8_t, 9> m_nRounds{};  ///< by how they ended
    ImageGap<1> m_Gap2{};
};

/// `RoundTotals` of a player, in its order.
struct ReportedRoundTotals {
    std::array<std::uint16_t, 6> m_nCounts1{};
    std::uint32_t m_nDamageDealt = 0;  ///< clients get the low half
    std::array<std::uint16_t, 7> m_nCounts2{};
    ImageGap<2> m_Gap{};
};

/// The report as the server application takes it. Fields with a number hold that entry of the character's `ScoreBlock`,
/// or the entries from there on.
struct GameEndImage {
    ImageHeader m_Header{};

    // The match.
    bool m_bRoomFlag = false;          ///< RoomInfo::bReadyAtOnce
    std::uint8_t m_nTeamCount = 0;     ///< teams whose wins the clients hear of
    PerSlot<std::uint16_t> m_nWins{};  ///< rounds, by team
    std::uint8_t m_nCharacterCount = 0;

    // The players.
    PerSlot<FixedText<14>> m_Name;
    ImageGap<1> m_Gap1{};
    PerSlot<std::uint16_t> m_nKills{};
    PerSlot<std::uint16_t> m_nDeaths{};
    PerSlot<std::uint16_t> m_nHeadDeaths{};
    PerSlot<std::uint16_t> m_nModeScore{};  ///< kGameTypeZeda4Expansion and kGameTypeZeda4
    PerSlot<std::uint16_t> m_nHeadKills{};
    PerSlot<std::int16_t> m_nEP{};  ///< the clients hear of nothing below 0, also in GP and basic EP
    PerSlot<std::int16_t> m_nGP{};
    PerSlot<std::uint8_t> m_nTeam{};
    PerSlot<std::uint32_t> m_nPlayTime{};  ///< seconds
    PerSlot<std::int16_t> m_nBasicEP{};
    PerSlot<std::uint16_t> m_nBotKills{};  ///< bot matches, like the next one
    PerSlot<std::uint16_t> m_nDeathsByBots{};

    // The result.
    std::int32_t m_nEndReason = 0;  ///< CRoundMgr::m_nGameEndReason
    std::uint8_t m_nWinner = kNoTeam;
    ImageGap<3> m_Gap2{};
    std::uint32_t m_nWinnerScore = 0;
    std::uint32_t m_nLoserScore = 0;
    std::array<std::uint16_t, 2> m_nObjectives{};  ///< by team

    // The players as users.
    PerSlot<std::int32_t> m_nUserNumber = FilledWith<std::int32_t>(-1);  ///< -1: nobody
    PerSlot<std::int32_t> m_nRoundsWon{};
    PerSlot<std::int32_t> m_nRoundsSurvived{};
    PerSlot<FixedText<15>> m_Text3;      ///< UserInfo::szText3
    PerSlot<std::uint32_t> m_nValue7{};  ///< UserInfo::nValue7

    std::array<std::int32_t, 7> m_nRoundEndReasons{};  ///< how many rounds ended by each
    PerSlot<std::uint32_t> m_nTotalPoints{};

    std::uint8_t m_nBestPlayer = kNoPlayer;  ///< a slot, like the next three; modes have other honours for them
    bool m_bBestPlayerAwarded = false;
    std::uint8_t m_nDecidingKiller = kNoPlayer;
    ImageGap<1> m_Gap3{};
    std::int32_t m_nFirstKillState = -1;
    std::uint8_t m_nFirstKiller = kNoPlayer;
    ImageGap<1> m_Gap4{};

    // The players' books.
    PerSlot<std::array<std::uint16_t, 7>> m_nShotCount{};    ///< by bag
    PerSlot<std::array<std::uint16_t, 11>> m_nGroupKills{};  ///< by weapon group, like the next one
    PerSlot<std::array<std::uint16_t, 11>> m_nGroupHeadKills{};
    PerSlot<std::uint8_t> m_nBombsPlanted{};
    PerSlot<std::uint8_t> m_nBombsExploded{};
    PerSlot<std::uint8_t> m_nBombsDefused{};
    PerSlot<std::uint16_t> m_nDamageGiven{};
    PerSlot<std::uint8_t> m_nTeamKills{};
    PerSlot<std::uint16_t> m_nScore35{};
    PerSlot<std::uint16_t> m_nStreakKills{};
    PerSlot<std::uint16_t> m_nShotsHit{};
    PerSlot<std::uint16_t> m_nLongStreaks{};
    PerSlot<std::uint16_t> m_nResult6{};
    PerSlot<std::uint16_t> m_nAccuracy{};                    ///< percent
    PerSlot<std::array<std::uint16_t, 30>> m_nClientItem{};  ///< item ids as the clients hear of them
    ImageGap<2> m_Gap5{};
    PerSlot<std::array<std::int32_t, 30>> m_nItem = NoItems<std::int32_t>();  ///< first value of each item, -1: none
    ImageGap<4> m_Gap6{};
    PerSlot<std::array<std::int64_t, 30>> m_nItemSerial = NoItems<std::int64_t>();
    PerSlot<std::array<std::uint32_t, 30>> m_nItemExtra{};  ///< OwnedItem::nUses
    PerSlot<std::uint32_t> m_nModeValue1{};
    PerSlot<std::array<std::uint32_t, 30>> m_nModeItemValue{};
    PerSlot<std::uint16_t> m_nScore70{};
    std::int32_t m_nMatchValue = -1;
    PerSlot<std::uint16_t> m_nGoals{};
    PerSlot<std::uint16_t> m_nGoalPoints{};
    PerSlot<std::uint16_t> m_nTripleKills{};
    std::array<PerSlot<FullText<11>>, 3> m_RewardCode;
    PerSlot<std::array<std::uint16_t, 7>> m_nBagCard{};  ///< super soldiers: by bag, like the next two
    PerSlot<std::array<std::uint16_t, 7>> m_nBagKills{};
    PerSlot<std::array<std::uint16_t, 7>> m_nBagDeaths{};

    // Matches against monsters.
    std::uint16_t m_nAILevel = 0;  ///< reached
    std::array<std::uint16_t, 3> m_nAIStatCounter{};
    std::uint32_t m_nAIResultFlags = 0;
    std::uint8_t m_nLevelWeapons = 0;
    ImageGap<1> m_Gap7{};
    std::uint16_t m_nBiggestHit = 0;
    std::uint16_t m_nBiggestHitWeapon = 0;
    std::uint8_t m_nBossHealth = 0;  ///< per cent that are left
    ImageGap<1> m_Gap8{};
    std::array<std::uint32_t, 3> m_nBossHealthTime{};  ///< milliseconds until he was below 70, 40 and 10 %
    std::uint8_t m_nAIResult = 0;                      ///< low byte of the flags
    ImageGap<3> m_Gap9{};
    std::array<ReportedAISection, 2> m_AISection;
    PerSlot<std::int32_t> m_nAIReward{};
    PerSlot<std::uint16_t> m_nAIRounds{};  ///< played
    PerSlot<std::uint32_t> m_nRunKills{};

    // The Wave modes.
    PerSlot<std::int16_t> m_nWaveAssists{};
    PerSlot<std::int16_t> m_nWaveLevel{};
    PerSlot<std::uint32_t> m_nWaveValue{};
    PerSlot<std::int16_t> m_nWaveMinutes{};
    PerSlot<std::uint32_t> m_nWaveBombers{};
    PerSlot<std::uint32_t> m_nWaveTurrets{};     ///< destroyed
    PerSlot<std::uint32_t> m_nWaveFirstDeath{};  ///< milliseconds of the match, like the next but two
    PerSlot<std::uint8_t> m_nTechCardType{};
    PerSlot<std::uint8_t> m_nAirStrikeCalls{};
    std::uint32_t m_nFirstDeath = 0;
    std::array<std::uint8_t, 2> m_nRejoinCount{};  ///< by team, like the next two
    std::array<std::uint8_t, 2> m_nMortarCreeps{};
    std::array<std::uint8_t, 2> m_nBuffCreeps{};
    ImageGap<2> m_Gap10{};

    PerSlot<std::uint32_t> m_nScore43{};
    PerSlot<std::uint16_t> m_nFiveKillSurvivals{};
    PerSlot<std::uint16_t> m_nGhostKills{};
    std::array<std::uint8_t, 5> m_nGhostRounds{};  ///< CRoundMgr::m_anGhostRounds
    ImageGap<3> m_Gap11{};
    PerSlot<std::uint32_t> m_nGhostKills32{};  ///< the same
    PerSlot<ReportedWaveStats> m_WaveStats;
    std::array<PerSlot<ReportedAISectionPlayer>, 2> m_AISectionPlayer;
    std::uint8_t m_nOutcome = 0;  ///< 1: the players have beaten the monsters
    PerSlot<std::uint8_t> m_nBossKills{};
    PerSlot<std::uint8_t> m_nRevives{};
    ImageGap<3> m_Gap12{};
    std::array<std::uint8_t, 84> m_ModeBlock1{};

    // The captain match and the spy mode.
    PerSlot<std::uint32_t> m_nBattlePoints{};
    PerSlot<std::uint16_t> m_nStreaks{};
    std::array<std::array<std::int16_t, 13>, 2> m_nBattleEvents{};  ///< by team
    std::uint8_t m_nRoundsToWin = 0;
    std::array<std::uint8_t, 14> m_nSpyStats{};  ///< of all players, like the next one
    std::array<std::uint8_t, 11> m_nSpyQuests{};
    std::array<std::uint8_t, 96> m_ModeBlock2{};

    std::array<std::uint8_t, 6> m_nPurchases{};  ///< of defence weapons, by group
    PerSlot<std::int32_t> m_nAI2Rank = FilledWith<std::int32_t>(-1);
    PerSlot<std::uint8_t> m_nVehicle{};   ///< of a race, see Vehicle; the clients hear whether it is a special one
    std::int32_t m_nModeUserNumber = -1;  ///< the winner of a race
    PerSlot<std::uint32_t> m_nAI2ClearTime{};

    PerSlot<std::array<ReportedWeaponUse, 6>> m_WeaponUse;  ///< of bags 0 and 1, the two guns and the knife

    // Sheep and coins.
    PerSlot<std::uint32_t> m_nPickupScore{};
    PerSlot<std::uint16_t> m_nPickedUp{};
    PerSlot<std::uint16_t> m_nStolen{};
    PerSlot<std::uint16_t> m_nWolves{};
    PerSlot<std::uint16_t> m_nLost{};
    std::uint8_t m_nMinigame = 0;
    std::uint8_t m_nFinalPlayers = 0;
    std::uint8_t m_nFinalSeconds = 0;

    std::array<std::uint8_t, 4> m_nWireBombRounds{};  ///< light team match
    ImageGap<1> m_Gap13{};

    // The Kings mode.
    std::int32_t m_nKing = -1;  ///< user number, like the next one
    std::int32_t m_nRunnerUp = -1;
    std::uint16_t m_nMissions = 0;
    std::uint16_t m_nCommanders = 0;
    std::array<ReportedKingsMission, 6> m_KingsMission;
    PerSlot<bool> m_bWasKing{};
    PerSlot<bool> m_bWasCandidate{};
    PerSlot<std::uint16_t> m_nWasCommander{};  ///< how often, like the next four
    PerSlot<std::uint16_t> m_nMissionSuccess{};
    PerSlot<std::uint16_t> m_nMissionsFollowed{};
    PerSlot<std::uint16_t> m_nFollowerSuccess{};
    PerSlot<std::uint16_t> m_nBlockedChallenges{};
    PerSlot<std::uint32_t> m_nKingsPoints{};

    std::array<std::uint8_t, 2> m_nTeamCounter{};  ///< CRoundTeamTable::m_anTeamCounter
    PerSlot<std::array<std::array<ReportedWeaponKills, 3>, 7>> m_WeaponKills;

    // The tagging mode.
    std::array<ReportedTaggingTeam, 2> m_TaggingTeam;
    std::uint16_t m_nKnockDowns = 0;
    std::uint16_t m_nRescues = 0;
    std::uint16_t m_nDraws = 0;
    std::uint16_t m_nTaggingRounds = 0;
    PerSlot<std::uint8_t> m_nGPSPickUps{};
    PerSlot<std::uint8_t> m_nBombRuns{};
    PerSlot<std::uint8_t> m_nTaggingScore{};

    // Transformation with heroes.
    std::array<std::uint16_t, 7> m_nZeda4Stats{};
    PerSlot<std::uint16_t> m_nParasitesRemoved{};

    std::uint16_t m_nRuleValue = 0;

    // Big heads.
    PerSlot<std::uint16_t> m_nBigHeadKills{};
    PerSlot<std::uint16_t> m_nBigHeadsKilled{};
    PerSlot<std::uint16_t> m_nBigHeadPoints{};
    PerSlot<std::array<std::uint8_t, 6>> m_nBigHeadDeaths{};
    std::array<std::array<std::uint8_t, 7>, 4> m_nShowTime{};
    std::array<std::uint8_t, 4> m_nShowTimeTeam{};
    std::array<std::array<std::uint8_t, 4>, 2> m_nShowTimePlayers{};  ///< of each team
    ImageGap<2> m_Gap14{};
    std::array<std::int32_t, 3> m_nBigHeadAward{-1, -1, -1};  ///< user numbers

    // Tower and canyon.
    PerSlot<std::array<std::int8_t, 3>> m_nGradedBox{};
    PerSlot<std::array<bool, 3>> m_bChanceBox{};
    PerSlot<std::array<std::uint8_t, 3>> m_nExtraChance{};
    PerSlot<std::uint8_t> m_nDefenceWeaponUses{};
    std::array<std::uint16_t, 8> m_nDefenceWeapons{};

    std::array<PerSlot<std::uint16_t>, 9> m_nCoins{};  ///< by what happened to them
    std::uint32_t m_nCoinScore = 0;                    ///< of all players

    PerSlot<std::uint16_t> m_nAssists{};
    PerSlot<std::uint16_t> m_nAwards{};       ///< after rounds
    PerSlot<std::uint32_t> m_nAwardReward{};  ///< EP
    PerSlot<std::array<std::uint16_t, 10>> m_nAwardKinds{};
    PerSlot<ReportedRoundTotals> m_RoundTotals;

    // The escape with a VIP.
    std::array<std::uint8_t, 7> m_nEscapeEvents{};
    ImageGap<1> m_Gap15{};
    PerSlot<std::uint32_t> m_nVIPKills{};
    PerSlot<std::uint32_t> m_nEscapes{};

    // The weapon master.
    PerSlot<std::uint32_t> m_nMasterLevel{};
    PerSlot<bool> m_bMasterFirst{};
    std::uint32_t m_nMaster = 0;  ///< user number

private:
    template <class T>
    static constexpr PerSlot<T> FilledWith(T value) {
        PerSlot<T> values;
        values.fill(value);
        return values;
    }
    template <class T>
    static constexpr PerSlot<std::array<T, 30>> NoItems() {
        std::array<T, 30> none;
        none.fill(-1);
        return FilledWith(none);
    }
};
static_assert(IsRecordImage<GameEndImage, 24056>);

/// Whoever ends a match begins with NewGameEndReport and hands the filled report to the senders
/// (rules/game_end_record.h).
struct GAMEPROTO_SS_GAMEEND : GAMEPROTO_SC_COMMON<GAMEPROTO_SS_GAMEEND>, GameEndImage {
    const GameEndImage& Image() const { return *this; }

    template <class Archive>
    void Fields(Archive& ar);  ///< instantiated in game_end.cpp
};

/// No users, no items, and 0 everywhere else.
std::unique_ptr<GAMEPROTO_SS_GAMEEND> NewGameEndReport();
