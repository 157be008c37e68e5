// Messages about weapons in hand and in the bags, armour and purchases.
#pragma once

#include "protocol/message_class.h"

/// Changes to the weapon that is linked with the one in hand.
struct GAMEPROTO_CS_REQ_LINKWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_REQ_LINKWEAPON, Check::On> {
    std::uint8_t m_nSlot = 8;
    std::int32_t m_nWeaponId = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nWeaponId, 32);
    }
};

/// The same, forced by the game.
struct GAMEPROTO_CS_REQ_FORCECHANGEWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_REQ_FORCECHANGEWEAPON, Check::On> {
    std::int32_t m_nForceValue = 0;
    std::uint8_t m_nSlot = 8;
    std::int32_t m_nWeaponId = -1;

    template <class Archive>
    void BeforeHeader(Archive& ar) {
        ar.Bits(m_nForceValue, 32);
    }
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nWeaponId, 32);
    }
};
