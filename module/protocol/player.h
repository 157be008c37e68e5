// Messages about a player's state: his entry, animations, health, death and respawn.
#pragma once

#include "protocol/message_class.h"

/// Plays an animation on one of a character's trackers.
struct GAMEPROTO_SC_ANIM : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ANIM, Check::Off> {
    std::uint16_t m_nAnimation = 0xFFFF;
    std::uint8_t m_nTracker = 0;  ///< 0 to 2
    bool m_bLooping = false;
    float m_fRate = 1.0f;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bValueB = false;
    std::uint8_t m_nValueC = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        m_nTracker = std::min<std::uint8_t>(m_nTracker, 2);
        ar.Bits(m_nAnimation, 16);
        ar.Bits(m_nTracker, 3);
        ar.Flag(m_bLooping);
        ar.Float(m_fRate);
        ar.Player5(m_nPlayer);
        ar.Flag(m_bValueB);
        ar.Bits(m_nValueC, 8);
    }
};
