#include "protocol/user_stat.h"

namespace {

/// A number of which one bit travels: is it 0.
template <class Archive>
void Mark(Archive& ar, std::uint8_t& value) {
    bool isSet = value != 0;
    ar.Flag(isSet);
    if constexpr (Archive::kReads) value = isSet;
}

template <class Archive>
void Results(Archive& ar, UserStatImage& stat) {
    for (std::uint16_t* count :
         {&stat.m_nKills, &stat.m_nDeaths, &stat.m_nHeadDeaths, &stat.m_nBotKills, &stat.m_nDeathsByBots})
        ar.Bits(*count, 16);
    ar.Bits(stat.m_nEP, 32);
    ar.Bits(stat.m_nGP, 32);
    ar.Bits(stat.m_nUserNumber, 32);
    ar.Bits(stat.m_nRoundsWon, 8);
    ar.Bits(stat.m_nRoundsSurvived, 8);
    TextField(ar, stat.m_Text3);
    ar.Bits(stat.m_nValue7, 32);
    ar.Bits(stat.m_nTeam, 8);
    AllBits(ar, stat.m_nShotCount, 16);
    for (std::size_t group = 0; group < stat.m_nGroupKills.size(); ++group) {
        ar.Bits(stat.m_nGroupKills[group], 16);
        ar.Bits(stat.m_nGroupHeadKills[group], 16);
    }
    ar.Bits(stat.m_nBombsPlanted, 8);
    ar.Bits(stat.m_nBombsExploded, 8);
    ar.Bits(stat.m_nBombsDefused, 8);
    ar.Bits(stat.m_nDamageGiven, 16);
    ar.Bits(stat.m_nTeamKills, 8);
    ar.Bits(stat.m_nBasicEP, 16);
}

template <class Archive>
void Items(Archive& ar, UserStatImage& stat) {
    ar.Bits(stat.m_nItemCount, 8);
    for (std::size_t i = 0; i < std::min<std::size_t>(stat.m_nItemCount, stat.m_nItem.size()); ++i) {
        ar.Bits(stat.m_nItem[i], 32);
        ar.Bits(stat.m_nItemValue[i], 32);
    }
}

template <class Archive>
void WaveMatch(Archive& ar, UserStatImage& stat) {
    ar.Bits(stat.m_nWaveAssists, 16);
    ar.Bits(stat.m_nWaveLevel, 16);
    AllBits(ar, stat.m_nWaveValue, 16);
    ar.Bits(stat.m_nWaveFirstDeath, 32);
    ar.Bits(stat.m_nTechCardType, 8);
    ar.Bits(stat.m_nAirStrikeCalls, 8);
    stat.m_WaveStats.Fields(ar);
}

}  // namespace

template <class Archive>
void GAMEPROTO_SC_HOST_USER_STAT::Fields(Archive& ar) {
    Results(ar, *this);
    Items(ar, *this);
    Mark(ar, m_nTookPart);
    Mark(ar, m_nRevives);
    ar.Bits(m_nAIScore, 32);
    ar.Bits(m_nAIRounds, 32);
    ar.Bits(m_nRunKills, 32);
    ar.Bits(m_nAIValue1, 32);
    ar.Bits(m_nScore47, 32);
    WaveMatch(ar, *this);
    for (AISection& section : m_AISection) {
        ar.Bits(section.m_nDuration, 32);
        ar.Bits(section.m_nDeaths, 8);
        ar.Bits(section.m_nDamage, 32);
    }
    ar.Bits(m_nVehicle, 8);
    ar.Bits(m_nGoals, 16);
    ar.Bits(m_nGoalPoints, 16);
    ar.Bits(m_nPlayTime, 32);
    ar.Bits(m_nTripleKills, 16);
    for (auto& code : m_RewardCode) TextField(ar, code);
    ar.Bits(m_nModeValue, 16);
    ar.Bits(m_nAIValue2, 32);
    for (ReportedWeaponUse& use : m_WeaponUse) use.Fields(ar);
    ar.Bits(m_nPickupScore, 32);
    ar.Bits(m_nPickedUp, 16);
    ar.Bits(m_nStolen, 16);
    ar.Bits(m_nWolves, 16);
    ar.Bits(m_nLost, 16);
    AllBits(ar, m_nTowerValue, 8);
    ar.Bits(m_nBossKills, 8);
    for (std::uint8_t& box : m_nChanceBox) Mark(ar, box);
    AllBits(ar, m_nGradedBox, 8);
    ar.Bits(m_nDefenceWeaponUses, 8);
}

template void GAMEPROTO_SC_HOST_USER_STAT::Fields(FieldReader&);
template void GAMEPROTO_SC_HOST_USER_STAT::Fields(FieldWriter&);
template void GAMEPROTO_SC_HOST_USER_STAT::Fields(FieldPrinter&);
