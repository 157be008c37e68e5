// Messages of the escape match: its stages, and the VIP whom the players escort.
#pragma once

#include "protocol/message_class.h"

// These numbers travel in 16 bits, so existing ones have to keep their values. They start at 1,
// which leaves the 0 of a fresh m_nStage outside the stages. They are names for states, not a
// running order: the escape is 3 and the death 4, though one VIP doesn't go through both in turn.
enum EscapeStage : std::uint16_t {
    kEscapeWaiting = 1,
    kEscapeVipMoves = 2,
    kEscapeVipEscaped = 3,
    kEscapeVipDead = 4,
    kEscapeExitOpen = 5,
    kEscapeRoundOver = 6,
};

// Built on GAMEPROTO_CS_COMMON with the check switched on, while the other messages in this file
// use GAMEPROTO_SC_COMMON without it.
struct GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE, Check::On> {
    std::uint16_t m_nStage = 0;  ///< an EscapeStage
    // Stays kNoPlayer when the stage has no player to name.
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nStage, 16);
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vPosition);
    }
};

struct GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_HP_INFO
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_HP_INFO, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    HOBJECT m_hObject;
    // The current health alone; no maximum goes with it.
    std::int32_t m_nHealth = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Object(m_hObject);
        ar.Bits(m_nHealth, 32);
    }
};

struct GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::uint16_t m_nAnimation = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nAnimation, 16);
    }
};

struct GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_FIRE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_FIRE, Check::Off> {
    // Has no Fields of its own: the message that holds it spells out its layout.
    struct Hit {
        std::int32_t m_nValue = 0;
        std::uint8_t m_nVictim = kNoPlayer;
    };
    using Bullet = MessageList<Hit, 4>;

    std::int32_t m_nAIIndex = -1;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::array<bool, 3> m_bFlags{};
    // At most 8 bullets with 4 hits each, so one message holds no more than 32 hits.
    MessageList<Bullet, 8> m_Bullets;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nWeaponId, 16);
        for (bool& flag : m_bFlags) ar.Flag(flag);
        // Both levels are laid out here. Each bullet's hits are finished before the next bullet
        // begins, and a hit takes 32 + 8 = 40 bits.
        ar.BoundedList(m_Bullets, 8, [&](Bullet& bullet) {
            ar.BoundedList(bullet, 8, [&](Hit& hit) {
                ar.Bits(hit.m_nValue, 32);
                ar.Bits(hit.m_nVictim, 8);
            });
        });
    }
};

struct GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_DIE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_DIE, Check::Off> {
    HOBJECT m_hVictim;
    std::uint8_t m_nVictim = kNoPlayer;
    std::uint8_t m_nAttacker = kNoPlayer;
    std::uint16_t m_nDamageType = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint8_t m_nHitNode = 0;
    std::uint8_t m_nKillStreak = 1;  ///< the attacker's
    bool m_bKnifeAttack = false;
    // Signed, so the -1 of a fresh message goes out as 0xFF in its 8 bits.
    std::int8_t m_nAttackKind = -1;
    bool m_bAnnounced = true;
    std::int32_t m_nAIIndex = -1;
    std::uint8_t m_nKillAnimation = 0;
    bool m_bNoHitEffects = false;
    // The values are bits that add up: a headshot that also counts for the streak gives 2 + 4 = 6.
    std::uint32_t m_nAchievements = 0;  ///< of the attacker: 2 headshot, 4 streak, 8 weapon
    std::uint8_t m_nAmmoReward = 0;     ///< 1: the attacker got ammunition for the headshot
    bool m_bSubWeapon = false;
    bool m_bReportOnDeath = false;

    template <class Archive>
    void Fields(Archive& ar) {
        // The fields travel in the order of the members, with each width equal to the member's
        // size and flags sent by ar.Flag. A new field shifts everything behind it, so sender and
        // receiver have to change together.
        ar.Object(m_hVictim);
        ar.Bits(m_nVictim, 8);
        ar.Bits(m_nAttacker, 8);
        ar.Bits(m_nDamageType, 16);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nHitNode, 8);
        ar.Bits(m_nKillStreak, 8);
        ar.Flag(m_bKnifeAttack);
        ar.Bits(m_nAttackKind, 8);
        ar.Flag(m_bAnnounced);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nKillAnimation, 8);
        ar.Flag(m_bNoHitEffects);
        ar.Bits(m_nAchievements, 32);
        ar.Bits(m_nAmmoReward, 8);
        ar.Flag(m_bSubWeapon);
        ar.Flag(m_bReportOnDeath);
    }
};
