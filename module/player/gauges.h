// Gauges that fill and drain with what a player does.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>

inline constexpr int kFullGhostState = 2;  ///< from it on, a gauge goes with a dropped weapon

/// Of the ghost matches: ghosts fill it by moving, humans by shooting. Clocks in ms.
struct GhostGauge {
    float m_fValue = 0;
    float m_fSent = 0;
    int m_nState = 0;  ///< ghosts 0 to 3, humans 0 to 2
    std::uint32_t m_nDecayClock = 0;
    std::uint32_t m_nLastDecay = 0;
    std::uint32_t m_nLastActivity = 0;
    std::uint32_t m_nMoveStart = 0;  ///< 0 while no movement key is held
    std::uint32_t m_nLastRegain = 0;
};

/// The sliding tackle of the AI modes. Times in seconds.
struct TackleState {
    std::uint8_t m_nGauge = 100;
    float m_fGauge = 100.0f;  ///< the same with its fraction
    std::uint8_t m_nCost = 10;
    float m_fDuration = 0;
    float m_fSliding = 0;     ///< only for the clients
    float m_fShownValue = 0;  ///< only for the clients
    float m_fRegainInterval = 5.0f;
    int m_nRegainRate = 0;  ///< points for each interval
    bool m_bRegaining = false;
    float m_fRegainTime = 0;
    bool m_bTackling = false;
    float m_fTime = 0;
    bool m_bStarted = false;
    std::uint16_t m_nWeaponId = kNoWeapon;

    // Of the level's section, only for the clients.
    bool m_bSection = false;
    float m_afSection[2] = {};
};

/// Where a player is among the level's zones. Kept by player/sub_zones.h.
struct SubZoneState {
    bool m_bEntered = false;
    bool m_bSkipNext = false;
    LTVector m_vPosition;
    std::uint8_t m_nZone = 0;
};
