// Messages about what is thrown: grenades, axes, charges. Clients fly them, and report what they hit.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_CS_THROWGRENADE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_THROWGRENADE, Check::On> {
    LTVector m_vPosition;
    LTVector m_vVelocity;
    std::uint16_t m_nWeaponId = kNoWeapon;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
        ar.Raw(m_vVelocity);
        ar.Bits(m_nWeaponId, 16);
        ar.Flag(m_bFlag);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nWeaponId); }
};

struct GAMEPROTO_SC_THROWGRENADE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_THROWGRENADE, Check::HostKey> {
    LTVector m_vPosition;
    LTVector m_vVelocity;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bFlagA = false;
    float m_fRoundTime = 0;
    float m_fValueA = 0;
    float m_fValueB = 0;
    bool m_bFlagB = false;
    std::uint32_t m_nCreateTime = 0;  ///< clock, ms; the throw's damage is claimed by it
    bool m_bBurst = false;
    std::uint8_t m_nBurstIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
        ar.Raw(m_vVelocity);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bFlagA);
        ar.Float(m_fRoundTime);
        ar.Float(m_fValueA);
        ar.Float(m_fValueB);
        ar.Flag(m_bFlagB);
        ar.Bits(m_nCreateTime, 32);
        ar.Flag(m_bBurst);
        ar.Bits(m_nBurstIndex, 8);
    }
};

/// Where a grenade went off, in a match with bots. Any client may tell it of a bot's grenade.
struct GAMEPROTO_CS_GRENADEBOOM_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_GRENADEBOOM_INFO, Check::Off> {
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint32_t m_nKind = 0;  ///< 1 for a flash
    std::uint32_t m_nKey = 0;   ///< of the thrower's grenades
    std::uint8_t m_nThrower = kNoPlayer;
    LTVector m_vPoint;
    float m_fRadius = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nKind, 32);
        ar.Bits(m_nKey, 32);
        ar.Bits(m_nThrower, 8);
        ar.Raw(m_vPoint);
        ar.Float(m_fRadius);
    }
};

/// A special weapon throws a grenade.
struct GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE
    : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE, Check::On> {
    LTVector m_vPosition;
    LTVector m_vVelocity;
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
        ar.Raw(m_vVelocity);
        ar.Bits(m_nWeaponId, 16);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nWeaponId); }
};
/// The same from a player's weapon against monsters.
struct GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE : GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE {};

/// A thrown weapon has hit somebody.
struct GAMEPROTO_CS_THROWING_DAMAGE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_THROWING_DAMAGE, Check::On> {
    std::uint8_t m_nAttacker = kNoPlayer;
    std::uint8_t m_nIndex = 255;
    std::int16_t m_nDamage = 0;
    HOBJECT m_hTarget;
    std::uint8_t m_nDamageType = 0;
    std::uint8_t m_nValue = 255;
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vHitPoint;
    bool m_bTargetIsAI = false;
    std::uint32_t m_nCreateTime = 0;  ///< names the throw
    std::uint32_t m_nHitPart = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAttacker, 8);
        ar.Bits(m_nIndex, 8);
        ar.Bits(m_nDamage, 16);
        ar.Object(m_hTarget);
        ar.Bits(m_nDamageType, 8);
        ar.Bits(m_nValue, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Direction(m_vHitPoint);
        ar.Flag(m_bTargetIsAI);
        ar.Bits(m_nCreateTime, 32);
        ar.Bits(m_nHitPart, 32);
    }
};

/// Where a player's grenade has exploded.
struct GAMEPROTO_CS_BOOMPOS : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_BOOMPOS, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Position(m_vPosition);
    }
};

/// A grenade that lay in wait explodes.
struct GAMEPROTO_SC_BOMBGRENADE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BOMBGRENADE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponId, 16);
    }
};

struct GAMEPROTO_CS_MESHGUN_BOOM : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_MESHGUN_BOOM, Check::On> {
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

struct GAMEPROTO_SC_MESHGUN_BOOM : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_MESHGUN_BOOM, Check::On> {
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

/// How fast a player of the axe match is in his rage.
struct GAMEPROTO_SC_THROWAXE_MATCH : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_THROWAXE_MATCH, Check::Off> {
    bool m_bOn = false;
    float m_fMoveSpeedRate = 0;
    float m_fAttackSpeedRate = 0;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Float(m_fMoveSpeedRate);
        ar.Float(m_fAttackSpeedRate);
        ar.Bits(m_nPlayer, 8);
    }
};

/// A grenade's effect is over.
struct GAMEPROTO_SC_REMOVEGRENADE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_REMOVEGRENADE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponId, 16);
    }
};
