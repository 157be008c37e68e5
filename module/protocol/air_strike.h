// Strikes that a player directs: from the air, by lightning, with bombs. None of these has a header or a check byte.
#pragma once

#include "protocol/message_class.h"

/// A player orders one. It takes from start to end, in ms, until it hurts.
struct GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE, Check::Off> {
    LTVector m_vTarget;
    std::uint32_t m_nStartTime = 0, m_nEndTime = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vTarget);
        ar.Bits(m_nStartTime, 32);
        ar.Bits(m_nEndTime, 32);
    }
};

/// One is on its way.
struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK, Check::Off> {
    LTVector m_vTarget;
    float m_fSeconds = 0;  ///< until it hurts

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vTarget);
        ar.Float(m_fSeconds);
    }
};

/// The bombs fall.
struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK, Check::Off> {
    LTVector m_vTarget;
    float m_fSeconds = 0;  ///< until they hurt
    float m_fRange = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vTarget);
        ar.Float(m_fSeconds);
        ar.Float(m_fRange);
    }
};

/// Many blasts on a ring around the target.
struct AirStrikeRing {
    float m_fDistance = 0;  ///< of the ring
    std::uint8_t m_nBlasts = 0;
    float m_fRangeRatio = 0;  ///< of each blast's range to that of a single strike

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fDistance);
        ar.Bits(m_nBlasts, 8);
        ar.Float(m_fRangeRatio);
    }
};

struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKE_FIRE_ACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKE_FIRE_ACK, Check::Off> {
    GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK m_Strike;
    AirStrikeRing m_Ring;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Strike.Fields(ar);
        m_Ring.Fields(ar);
    }
};

struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKEBOMB_ATTACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKEBOMB_ATTACK, Check::Off> {
    GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK m_Strike;
    AirStrikeRing m_Ring;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Strike.Fields(ar);
        m_Ring.Fields(ar);
    }
};

/// Where a thrown lightning rod strikes: a monster, or else a point.
struct GAMEPROTO_CS_AI2MODE_LIGHTNINGROD_FIRE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI2MODE_LIGHTNINGROD_FIRE, Check::Off> {
    std::int32_t m_nTarget = -1;  ///< AI index. With one the points are missing
    LTVector m_vPoint;
    LTVector m_vSecondPoint;  ///< nobody needs it

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTarget, 32);
        if (m_nTarget >= 0) return;
        ar.Raw(m_vPoint);
        ar.Raw(m_vSecondPoint);
    }
};

struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_EXPLOSION
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_EXPLOSION, Check::Off> {
    std::int32_t m_nBomb = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBomb, 32);
    }
};

/// The monster that carries the bomb is dead; the bomb stays there.
struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_OWNERDEAD
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_OWNERDEAD, Check::Off> {
    std::int32_t m_nBomb = 0;
    std::int32_t m_nCarrier = -1;  ///< AI index
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBomb, 32);
        ar.Bits(m_nCarrier, 32);
        ar.Raw(m_vPosition);
    }
};
