// Messages about the rounds of matches against monsters.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_SC_LEVELEND : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_LEVELEND, Check::On> {
    std::uint8_t m_nLevel = 0;
    std::uint16_t m_nGoal = 0;  ///< kills still needed
    std::uint16_t m_nKills = 0;
    std::uint8_t m_nKind = 0;  ///< tower: 1 before a bonus round, 2 and 3 after one that was won or lost
    std::int32_t m_nPoints = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nLevel, 8);
        ar.Bits(m_nGoal, 16);
        ar.Bits(m_nKills, 16);
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nPoints, 32);
    }
};

using GAMEPROTO_SC_AI2SHIPYARDROUNDEND = GAMEPROTO_SC_LEVELEND;

struct GAMEPROTO_SC_AI2ROUNDSTART : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_AI2ROUNDSTART, Check::On> {
    std::uint8_t m_nGrade = 0;                   ///< 0 to 2, by how many kills bring an item
    std::array<std::uint8_t, 11> m_nMonsters{};  ///< how many of each kind will come
    std::uint8_t m_nRound = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nGrade, 8);
        for (std::uint8_t& monster : m_nMonsters) ar.Bits(monster, 8);
        ar.Bits(m_nRound, 8);
    }
};

struct GAMEPROTO_SC_AI2SHIPYARDROUNDSTART : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_AI2SHIPYARDROUNDSTART, Check::On> {
    std::uint8_t m_nGrade = 0;                   ///< 0 to 2, by how well the players farm
    std::array<std::uint8_t, 19> m_nMonsters{};  ///< how many of each kind will come
    std::uint8_t m_nRound = 0;
    bool m_bFinalRound = false;
    std::int32_t m_nGoal = 0;  ///< kills

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nGrade, 8);
        for (std::uint8_t& monster : m_nMonsters) ar.Bits(monster, 8);
        ar.Bits(m_nRound, 8);
        ar.Flag(m_bFinalRound);
        ar.Bits(m_nGoal, 32);
    }
};

struct GAMEPROTO_SC_AI2_DEFENCESTRUCTURE_STATE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2_DEFENCESTRUCTURE_STATE, Check::Off> {
    bool m_bActive = false;
    float m_fTime = 0;  ///< seconds for which it works
    HOBJECT m_hStructure;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bActive);
        ar.Float(m_fTime);
        ar.Object(m_hStructure);
    }
};

/// A player pays for his own return to life, or another's.
struct GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ
    : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ, Check::On> {
    std::int16_t m_nPlayer = 0;
    std::uint16_t m_nItemId = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 16);
        ar.Bits(m_nItemId, 16);
    }
};

/// When a dead player comes back.
struct GAMEPROTO_SC_DECREASE_ALLBASELIFE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DECREASE_ALLBASELIFE, Check::Off> {
    std::int16_t m_nPlayer = -1;
    std::uint16_t m_nSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 16);
        ar.Bits(m_nSeconds, 16);
    }
};

/// What one player has done in a round.
struct GAMEPROTO_SC_AI3_DAMAGE_CHART : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI3_DAMAGE_CHART, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint32_t m_nTime = 0;  ///< milliseconds
    std::uint16_t m_nKills = 0;
    std::int32_t m_nDamage = 0;
    std::array<std::int32_t, 3> m_nBonusDamage{};
    std::uint8_t m_nDefenceWeapon = 0;  ///< the kind that he chose
    std::uint16_t m_nDefenceWeaponUses = 0;
    std::uint16_t m_nDefenceWeaponKills = 0;
    std::int32_t m_nDefenceWeaponDamage = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nTime, 32);
        ar.Bits(m_nKills, 16);
        ar.Bits(m_nDamage, 32);
        for (std::int32_t& bonusDamage : m_nBonusDamage) ar.Bits(bonusDamage, 32);
        ar.Bits(m_nDefenceWeapon, 8);
        ar.Bits(m_nDefenceWeaponUses, 16);
        ar.Bits(m_nDefenceWeaponKills, 16);
        ar.Bits(m_nDefenceWeaponDamage, 32);
    }
};
