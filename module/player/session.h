// What is kept about a player's connection.
#pragma once

#include "engine/types.h"

#include <cstdint>

/// Why a player is thrown out.
struct KickInfo {
    bool m_bSet = false;
    std::uint16_t m_nCode = 0;
    std::uint16_t m_nSubCode = 0;
    std::uint16_t m_nKickPoint = 0;  ///< hundredths
};

/// A client message that was seen, for the log of a player who sends them out of order.
struct MsgSequenceRecord {
    std::int8_t m_nPlayer = -1;
    std::uint16_t m_nMessage = 0;
    std::uint8_t m_nReceived = 0;
    std::uint8_t m_nPrevious = 0;
};

/// A client wants to be told of a monster.
struct ReqAIData {
    std::uint32_t m_nTime = 0;  ///< clock, ms
    HOBJECT m_hObject;
};
