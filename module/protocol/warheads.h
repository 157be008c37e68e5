// Messages about warheads: shots that the server sends along a path of its own, and that their shooter's client lets
// strike.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_CS_WARHEADWEAPON_SHOOT : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_WARHEADWEAPON_SHOOT, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponId, 16);
    }
};

struct GAMEPROTO_SC_WARHEADWEAPON_SHOOT_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WARHEADWEAPON_SHOOT_ACK, Check::Off> {
    std::uint32_t m_nKey = 0;  ///< names the warhead from now on
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vStart;
    LTVector m_vEnd;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKey, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Raw(m_vStart);
        ar.Raw(m_vEnd);
        ar.Raw(m_rRotation);
    }
};

struct GAMEPROTO_CS_WARHEADWEAPON_BOOM : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_WARHEADWEAPON_BOOM, Check::Off> {
    std::uint32_t m_nKey = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nValue = 0;  ///< nobody reads it
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKey, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nValue, 32);
        ar.Raw(m_vPosition);
    }
};

struct GAMEPROTO_SC_WARHEADWEAPON_BOOM : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WARHEADWEAPON_BOOM, Check::Off> {
    std::uint32_t m_nKey = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKey, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vPosition);
    }
};
