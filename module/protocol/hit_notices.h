// What players learn of a hit beside the damage.
#pragma once

#include "protocol/message_class.h"

/// Tells a player of the Wave modes that he has hit something.
struct GAMEPROTO_SC_SHOW_HIT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SHOW_HIT> {
    std::uint8_t m_nPlayer = kNoPlayer;  ///< he himself
    HOBJECT m_hVictim;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Object(m_hVictim);
    }
};

/// What an accessory does for its wearer, beside its effects.
enum AccessoryFunction : std::uint8_t {
    kAccessoryShowHit = 0,       ///< he has hit somebody
    kAccessoryShowAttacker = 1,  ///< somebody has hit him
    kAccessoryEntry = 2,         ///< he has come into the match
};

struct GAMEPROTO_SC_ACCESSORY_MAIN_FUN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ACCESSORY_MAIN_FUN> {
    std::uint8_t m_nFunction = kAccessoryShowHit;
    std::uint8_t m_nAttacker = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nFunction, 8);
        if (m_nFunction == kAccessoryShowAttacker) ar.Bits(m_nAttacker, 8);
    }
};

/// An effect of an accessory has worked.
struct GAMEPROTO_SC_ACCESSORY_SUB_FUN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ACCESSORY_SUB_FUN> {
    std::uint8_t m_nEffect = 0;  ///< an AccessoryEffectId
    HOBJECT m_hUnused;
    std::int16_t m_nValue = 0;  ///< health that came back

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nEffect, 8);
        ar.Object(m_hUnused);
        ar.Bits(m_nValue, 16);
    }
};

/// Tells the wearer of an item who has hit him.
struct GAMEPROTO_SC_VVIP_ACCESSARY_BUFF : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_VVIP_ACCESSARY_BUFF> {
    std::uint8_t m_nKind = 1;
    std::uint8_t m_nAttacker = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nAttacker, 8);
    }
};
