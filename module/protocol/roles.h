// Messages about what a player has become: mutant, hero, human boss, ghost or sheep.
#pragma once

#include "protocol/message_class.h"
#include "protocol/nano.h"

#include <array>

/// A player is a mutant now.
struct GAMEPROTO_SC_NANOGHOST_INDEX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANOGHOST_INDEX, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nInfector = kNoPlayer;
    std::uint8_t m_nNanoId = kNanoUsual;
    // Unsigned, so it holds up to 65535, while the signed maximum in GAMEPROTO_SC_NANO3_MAXHP ends
    // at 32767.
    std::uint16_t m_nMaxHealth = 0;
    std::int32_t m_nGameType = 0;

    // One walk over the members serves whatever archive is passed in: a reader stores into them, a
    // writer takes from them. The order and widths of the calls are therefore the layout of the
    // message, here 8 + 8 + 8 + 16 + 32 = 72 bits, and a change has to reach both ends at once.
    // The other messages work the same way.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nInfector, 8);
        ar.Bits(m_nNanoId, 8);
        ar.Bits(m_nMaxHealth, 16);
        ar.Bits(m_nGameType, 32);
    }
};

/// A mutant becomes one of another kind.
struct GAMEPROTO_SC_NANO_TRANSFORM : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANO_TRANSFORM, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    // Starts at 0, not at kNanoUsual as in GAMEPROTO_SC_NANOGHOST_INDEX, so a kind left unset
    // differs between the two messages.
    std::uint8_t m_nNanoId = 0;
    std::uint16_t m_nMaxHealth = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nNanoId, 8);
        ar.Bits(m_nMaxHealth, 16);
    }
};

/// What the own kind of mutant can do.
struct GAMEPROTO_SC_NANO_ENABLE_ABILITY_SKILL
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANO_ENABLE_ABILITY_SKILL, Check::Off> {
    std::uint8_t m_nAbility = 0;
    std::uint8_t m_nSkill = 0;
    std::uint8_t m_nReserved = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAbility, 8);
        ar.Bits(m_nSkill, 8);
        // Takes its 8 bits whatever it holds. Without it the message would shrink from 24 bits to
        // 16 and no longer fit what the other end reads.
        ar.Bits(m_nReserved, 8);
    }
};

struct GAMEPROTO_SC_NANO_SPECIALWEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANO_SPECIALWEAPON, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nLevel = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nLevel, 8);
    }
};

struct GAMEPROTO_SC_NANO_NANOPOINT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANO_NANOPOINT, Check::Off> {
    // No player goes with the points, so the message by itself doesn't say whose they are.
    std::uint8_t m_nPoints = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPoints, 8);
    }
};

struct GAMEPROTO_SC_NANO3_NANOSTEP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANO3_NANOSTEP, Check::Off> {
    std::uint8_t m_nStep = 0;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        // The step goes before the player, unlike in most messages here. Swapped at one end, step
        // 2 of player 5 would arrive as step 5 of player 2.
        ar.Bits(m_nStep, 8);
        ar.Bits(m_nPlayer, 8);
    }
};

struct GAMEPROTO_SC_NANO3_MAXHP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANO3_MAXHP, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int16_t m_nMaxHealth = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nMaxHealth, 16);
    }
};

struct GAMEPROTO_SC_ANTI_NANO_SHIELD_COUNT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ANTI_NANO_SHIELD_COUNT, Check::Off> {
    std::uint8_t m_nCount = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCount, 8);
    }
};

struct GAMEPROTO_SC_HERO_INDEX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HERO_INDEX, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nHero = 0;  ///< what the room plays with
    std::int16_t m_nHealth = 0;
    // All seven values are spelled out because entries missing from the list would start at 0, not
    // at -1.
    std::array<std::int32_t, 7> m_nDefaultItems = {-1, -1, -1, -1, -1, -1, -1};
    bool m_bAltWeapon = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nHero, 8);
        ar.Bits(m_nHealth, 16);
        // No count goes ahead: all seven entries travel, 7 * 32 = 224 bits, even when they are
        // still -1. Another array size is another layout. The loop takes references because a
        // reader has to store into the entries.
        for (std::int32_t& item : m_nDefaultItems) ar.Bits(item, 32);
        ar.Flag(m_bAltWeapon);
    }
};

struct GAMEPROTO_SC_HUMANBOSS_INDEX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HUMANBOSS_INDEX, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int16_t m_nHealth = 0;
    std::uint8_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nHealth, 16);
        // The kind follows the health here, while the hero's number goes before it in
        // GAMEPROTO_SC_HERO_INDEX, so the two layouts can't stand in for each other.
        ar.Bits(m_nKind, 8);
    }
};

/// How far the players are on the way to a human boss.
struct GAMEPROTO_SC_HUMANBOSS_TRANSFORM_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HUMANBOSS_TRANSFORM_INFO, Check::Off> {
    std::uint8_t m_nReserved = 0;
    std::uint8_t m_nStage = 0;
    std::uint8_t m_nSteps = 0;  ///< done in this stage

    template <class Archive>
    void Fields(Archive& ar) {
        // Holds the first 8 bits. If it were left out, a receiver would take the stage for this
        // value and the steps for the stage.
        ar.Bits(m_nReserved, 8);
        ar.Bits(m_nStage, 8);
        ar.Bits(m_nSteps, 8);
    }
};

struct GAMEPROTO_SC_FURYGHOST_INDEX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FURYGHOST_INDEX, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bFuryGhost = false;
    // Independent of the flag before it: all four combinations of the two can be sent.
    bool m_bRespawned = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bFuryGhost);
        ar.Flag(m_bRespawned);
    }
};

struct GAMEPROTO_SC_NVS_GHOST_GAUGE_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NVS_GHOST_GAUGE_INFO, Check::Off> {
    float m_fGauge = 0;  ///< filled by standing still

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fGauge);
    }
};

struct GAMEPROTO_SC_SHEEP_CURSEDINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SHEEP_CURSEDINFO, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bCursed = false;
    bool m_bWanted = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bCursed);
        ar.Flag(m_bWanted);
    }
};
