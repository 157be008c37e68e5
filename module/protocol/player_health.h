// Messages about a player's health, ammunition, items and achievements.
#pragma once

#include "protocol/message_class.h"

#include <array>

struct GAMEPROTO_SC_ADD_HEALTH : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ADD_HEALTH, Check::HostKey> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int8_t m_nAmount = 0;
    std::uint8_t m_nHealth = 0;  ///< with the amount

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nAmount, 8);
        ar.Bits(m_nHealth, 8);
    }
};

/// A refill of the first two weapons, told to the player himself.
struct GAMEPROTO_SC_ADD_AMMO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ADD_AMMO, Check::HostKey> {
    std::array<std::int16_t, 2> m_nClips{};
    std::array<std::int16_t, 2> m_nReserves{};

    template <class Archive>
    void Fields(Archive& ar) {
        for (std::int16_t& clip : m_nClips) ar.Bits(clip, 32);
        for (std::int16_t& reserve : m_nReserves) ar.Bits(reserve, 32);
    }
};

/// What the player's two item weapons may hold in the AI modes.
struct GAMEPROTO_SC_MEDICALGUN_AMMO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MEDICALGUN_AMMO, Check::Off> {
    std::array<std::int16_t, 2> m_nMaxReserves{};

    template <class Archive>
    void Fields(Archive& ar) {
        for (std::int16_t& reserve : m_nMaxReserves) ar.Bits(reserve, 16);
    }
};

/// An item works on a player for a while.
struct GAMEPROTO_SC_ADD_TIME_ITEM : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ADD_TIME_ITEM, Check::HostKey> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nItem = 0;  ///< number of the match item
    float m_fValue = 0;        ///< 0 ends it
    HOBJECT m_hPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nItem, 8);
        ar.Float(m_fValue);
        ar.Object(m_hPlayer);
    }
};

/// All players, for those who watch the match.
struct GAMEPROTO_SC_PLAYER_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYER_INFO, Check::Off> {
    struct Player {
        std::int16_t m_nHealth = 0;
        std::uint8_t m_nKills = 0;
        std::uint8_t m_nDeaths = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nHealth, 16);
            ar.Bits(m_nKills, 8);
            ar.Bits(m_nDeaths, 8);
        }
    };

    std::array<Player, kMaxPlayers> m_Players;  ///< zeros for an empty slot

    template <class Archive>
    void Fields(Archive& ar) {
        for (Player& player : m_Players) player.Fields(ar);
    }
};

/// A player's own achievements.
struct GAMEPROTO_SC_ACHIEVE_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ACHIEVE_INFO, Check::Off> {
    struct Achievement {
        std::int32_t m_nParam = 0;
        std::int32_t m_nId = 0;
        std::int32_t m_nKey = 0;
        std::int32_t m_nValue = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nParam, 32);
            ar.Bits(m_nId, 32);
            ar.Bits(m_nKey, 32);
            ar.Bits(m_nValue, 32);
        }
    };

    std::array<Achievement, 19> m_Achievements;

    template <class Archive>
    void Fields(Archive& ar) {
        for (Achievement& achievement : m_Achievements) achievement.Fields(ar);
    }
};

struct HealthNotice : GAMEPROTO_SC_COMMON<HealthNotice, Check::Off> {
    std::int16_t m_nHealth = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nHealth, 16);
    }
};
using GAMEPROTO_SC_3RDPLAYER_HP = HealthNotice;    ///< of the player who is watched
using GAMEPROTO_SC_NANO_REGAIN_HP = HealthNotice;  ///< the player's own

struct GAMEPROTO_SC_PLAYER_GET_DROPBOX_HEAL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYER_GET_DROPBOX_HEAL, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nHealth = 0;  ///< that the box gave

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nHealth, 32);
    }
};

struct GAMEPROTO_SC_SET_ENERGY_STEAL_CNT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SET_ENERGY_STEAL_CNT, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nCount = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nCount, 8);
    }
};

struct GAMEPROTO_SC_SCREEN_OVERLAY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SCREEN_OVERLAY, Check::Off> {
    bool m_bOn = false;
    std::int8_t m_nKind = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Bits(m_nKind, 8);
    }
};
