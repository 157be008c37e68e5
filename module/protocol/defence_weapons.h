// What players ask for around their defence weapons. None of these has a header or a check byte.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE, Check::Off> {
    std::int32_t m_nKind = 0;  ///< the low 8 bits count
    std::int32_t m_nCategory = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 32);
        ar.Bits(m_nCategory, 32);
    }
};

struct GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_PICKUP
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_PICKUP, Check::Off> {
    std::int32_t m_nKind = 0;
    HOBJECT m_hWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 32);
        ar.Object(m_hWeapon);
    }
};

/// Where the client has seen the muzzle of a weapon.
struct GAMEPROTO_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO, Check::Off> {
    HOBJECT m_hWeapon;
    std::int32_t m_nKind = 0;
    LTVector m_vPosition;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Bits(m_nKind, 32);
        ar.Position(m_vPosition);
        ar.Rotation(m_rRotation);
    }
};
