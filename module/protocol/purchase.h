// Messages about what players buy before a round, and about armour.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_CS_BUYWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_BUYWEAPON, Check::On> {
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponId, 16);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nWeaponId); }
};

struct GAMEPROTO_CS_AI_BUYWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_BUYWEAPON, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponId, 16);
    }
};

struct GAMEPROTO_CS_BUYAMMO : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_BUYAMMO, Check::On> {
    std::uint8_t m_nSlot = 0;
    bool m_bFull = false;  ///< all that the weapon can hold, else one magazine

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Flag(m_bFull);
    }
    std::uint8_t BodySum() const { return m_nSlot; }
};

struct GAMEPROTO_CS_SETARMOR_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SETARMOR_REQ, Check::On> {
    std::uint8_t m_nSlot = 0;
    std::uint16_t m_nItemId = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nItemId, 16);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nItemId); }
};

/// Tells a player what has become of his request: 0 it was granted, else why it wasn't.
struct ResultNotice : GAMEPROTO_SC_COMMON<ResultNotice, Check::Off> {
    std::uint8_t m_nResult = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nResult, 8);
    }
};

using GAMEPROTO_SC_BUYWEAPON_RESULT = ResultNotice;
using GAMEPROTO_SC_BUYAMMO_RESULT = ResultNotice;
using GAMEPROTO_SC_SETARMOR_RESULT = ResultNotice;
