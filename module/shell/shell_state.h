// What everybody may ask about the running server, and what belongs to no manager.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>

/// `g_pSShell` is set while a server runs.
struct ShellState {
    std::int16_t m_nMapIndex = -1;             ///< -1: none
    std::uint8_t m_nAIController = kNoPlayer;  ///< slot of the client that drives the bots
    int m_nHostSlot = -1;                      ///< slot of the host player, -1: none

    bool m_bStartWithMinimum = false;  ///< the match starts with fewer players than the room has
    bool m_bAllPlayerReady = false;
    bool m_bAbnormalState = false;  ///< the server application has reported that something is wrong: nothing counts
    bool m_bTestRoom = false;       ///< the server application has set no room for this world
    bool m_bEventHold = false;      ///< a scene runs: shots, movement and AI are held

    // Null where the map has none.
    HOBJECT m_hAIEventObject;
    HOBJECT m_hDropBoxHandler;
    HOBJECT m_hCameraEventObject;
    HOBJECT m_hWorldProperties;

    LTVector m_vMapOffset;  ///< where the level's CNullObject stands
    std::array<LTVector, 2> m_WorldEndPoints;
};
