// Messages of a bomb with two wires: the planter chooses one of them, and whoever cuts the other one sets it off.
#pragma once

#include "protocol/message_class.h"

/// Which wire a client chooses (1003) or cuts (1004).
struct WireRequest : GAMEPROTO_SC_COMMON<WireRequest> {
    std::uint8_t m_nWire = 0;  ///< 1 or 2

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWire, 8);
    }
};

/// What the planter's team hears of his choice (1006), and everybody of a cut (1007).
struct WireNotice : GAMEPROTO_SC_COMMON<WireNotice> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nWire = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWire, 8);
    }
};
