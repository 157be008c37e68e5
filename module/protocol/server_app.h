// What the hosting server application sends. Its messages begin with a number of 8 bits.
#pragma once

#include "protocol/message_class.h"

/// 0: the map of the next match.
struct PROTO_SERVERAPPMSG_INIT : GAMEPROTO_SC_COMMON<PROTO_SERVERAPPMSG_INIT> {
    std::int16_t m_nMapIndex = -1;
    std::uint8_t m_nGameType = 0;  ///< 0: whatever the map is made for
    bool m_bLoadWorld = false;     ///< without it only the values are kept
    std::uint8_t m_nHostSlot = kNoPlayer;
    std::uint8_t m_nRuleSubType = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nMapIndex, 16);
        ar.Bits(m_nGameType, 8);
        ar.Flag(m_bLoadWorld);
        ar.Bits(m_nHostSlot, 8);
        ar.Bits(m_nRuleSubType, 8);
    }
};
