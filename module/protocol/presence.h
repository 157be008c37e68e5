// Messages by which players see each other: jumps, animations, requests for another player's description.
#pragma once

#include "protocol/message_class.h"

/// Tells everybody who has jumped. The client has sent MSG_CS_FROGJUMP, which has no fields.
struct GAMEPROTO_SC_FROGJUMP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FROGJUMP, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Player5(m_nPlayer);
    }
};
