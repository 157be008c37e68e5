// Air strikes that a player directs. None of these has a header or a check byte.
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
