// Messages of a bomb with two wires: the planter chooses one of them, and whoever cuts the other one sets it off.
#pragma once

#include "protocol/message_class.h"

/// Which wire a client chooses (MSG_CS_WIRE_C4_PLANT) or cuts (MSG_CS_WIRE_C4_DEFUSE).
struct WireRequest : GAMEPROTO_SC_COMMON<WireRequest> {
    std::uint8_t m_nWire = 0;  ///< 1 or 2

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWire, 8);
    }
};

/// What the planter's team hears of his choice (MSG_SC_WIRE_C4_PLANT_INFO), and everybody of a cut
/// (MSG_SC_WIRE_C4_DEFUSE_INFO).
struct WireNotice : GAMEPROTO_SC_COMMON<WireNotice> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nWire = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWire, 8);
    }
};
