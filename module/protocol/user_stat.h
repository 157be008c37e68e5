// What a user has done in a match that goes on without him. The server application books it, or the host player's
// client does so in its place.
#pragma once

#include "protocol/message_class.h"
#include "protocol/record_image.h"

/// The record as the server application takes it. Fields with a number hold that entry of the character's `ScoreBlock`,
/// or the entries from there on.
struct UserStatImage {
    ImageHeader m_Header{};

    std::uint16_t m_nKills = 0;
    std::uint16_t m_nDeaths = 0;
    std::uint16_t m_nHeadDeaths = 0;
    std::uint16_t m_nBotKills = 0;  ///< bot matches, like the next one
    std::uint16_t m_nDeathsByBots = 0;
    ImageGap<2> m_Gap1{};
    std::int32_t m_nEP = 0;
    std::int32_t m_nGP = 0;
    std::int32_t m_nUserNumber = -1;
    std::uint8_t m_nRoundsWon = 0;
    std::uint8_t m_nRoundsSurvived = 0;
    FixedText<15> m_Text3;  ///< UserInfo::szText3
    ImageGap<3> m_Gap2{};
    std::uint32_t m_nValue7 = 0;  ///< UserInfo::nValue7
    std::uint8_t m_nTeam = 0;
    ImageGap<1> m_Gap3{};
    std::array<std::uint16_t, 7> m_nShotCount{};    ///< by bag
    std::array<std::uint16_t, 11> m_nGroupKills{};  ///< by weapon group, like the next one
    std::array<std::uint16_t, 11> m_nGroupHeadKills{};
    std::uint8_t m_nBombsPlanted = 0;
    std::uint8_t m_nBombsExploded = 0;
    std::uint8_t m_nBombsDefused = 0;
    ImageGap<1> m_Gap4{};
    std::uint16_t m_nDamageGiven = 0;
    std::uint8_t m_nTeamKills = 0;
    ImageGap<1> m_Gap5{};
    std::uint16_t m_nBasicEP = 0;

    // The first items count, the others are -1 or 0.
    std::uint8_t m_nItemCount = 0;
    ImageGap<1> m_Gap6{};
    std::array<std::int32_t, 30> m_nItem = Nothing<std::int32_t>();
    std::array<std::uint32_t, 30> m_nItemValue{};  ///< OwnedItem::nCount
    ImageGap<4> m_Gap7{};
    std::array<std::int64_t, 30> m_nItemSerial = Nothing<std::int64_t>();
    std::array<std::uint32_t, 30> m_nItemExtra{};  ///< OwnedItem::nUses
    ImageGap<124> m_Gap8{};

    std::uint8_t m_nTookPart = 0;  ///< clients hear whether it is 0, also of the next one
    std::uint8_t m_nRevives = 0;
    ImageGap<2> m_Gap9{};

    // Matches against monsters.
    std::int32_t m_nAIScore = -1;
    std::int32_t m_nAIRounds = 0;  ///< played
    std::uint32_t m_nRunKills = 0;
    std::uint32_t m_nAIValue1 = 0;
    std::uint32_t m_nScore47 = 0;

    // The Wave modes.
    std::uint16_t m_nWaveAssists = 0;
    std::uint16_t m_nWaveLevel = 0;
    std::array<std::uint16_t, 3> m_nWaveValue{};  ///< bombers in 32 bits, turrets
    ImageGap<2> m_Gap10{};
    std::uint32_t m_nWaveFirstDeath = 0;  ///< milliseconds of the match
    std::uint8_t m_nTechCardType = 0;
    std::uint8_t m_nAirStrikeCalls = 0;
    ImageGap<2> m_Gap11{};
    ReportedWaveStats m_WaveStats;

    // Two levels of an AI match are reported by themselves.
    struct AISection {
        std::uint32_t m_nDuration = 0;  ///< milliseconds
        std::uint8_t m_nDeaths = 0;
        ImageGap<3> m_Gap{};
        std::uint32_t m_nDamage = 0;
    };
    std::array<AISection, 2> m_AISection;
    std::uint8_t m_nVehicle = 0;  ///< 1 or 2: what the user's clothes give him to ride
    ImageGap<1> m_Gap12{};

    std::uint16_t m_nGoals = 0;
    std::uint16_t m_nGoalPoints = 0;
    ImageGap<2> m_Gap13{};
    std::uint32_t m_nPlayTime = 0;  ///< seconds
    std::uint16_t m_nTripleKills = 0;
    std::array<FullText<11>, 3> m_RewardCode;
    ImageGap<9> m_Gap14{};
    std::array<std::uint32_t, 21> m_nScores83{};
    std::uint16_t m_nModeValue = 0;
    ImageGap<2> m_Gap15{};
    std::int32_t m_nAIValue2 = -1;
    std::array<ReportedWeaponUse, 6> m_WeaponUse{{{.m_nWeaponId = -1}, {}, {}, {.m_nWeaponId = -1}, {}, {}}};

    // Sheep and coins.
    std::uint32_t m_nPickupScore = 0;
    std::uint16_t m_nPickedUp = 0;
    std::uint16_t m_nStolen = 0;
    std::uint16_t m_nWolves = 0;
    std::uint16_t m_nLost = 0;

    // Tower and canyon.
    std::array<std::uint8_t, 2> m_nTowerValue{};
    std::uint8_t m_nBossKills = 0;
    std::array<std::uint8_t, 3> m_nChanceBox{};  ///< clients hear whether they are 0
    std::array<std::uint8_t, 3> m_nGradedBox{};
    std::uint8_t m_nDefenceWeaponUses = 0;
    ImageGap<6> m_Gap16{};

private:
    template <class T>
    static constexpr std::array<T, 30> Nothing() {
        std::array<T, 30> nothing;
        nothing.fill(-1);
        return nothing;
    }
};
static_assert(IsRecordImage<UserStatImage, 1192>);

struct GAMEPROTO_SC_HOST_USER_STAT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HOST_USER_STAT>, UserStatImage {
    const UserStatImage& Image() const { return *this; }

    template <class Archive>
    void Fields(Archive& ar);  ///< instantiated in user_stat.cpp
};
