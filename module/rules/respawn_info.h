// What the round manager knows about a player slot.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>

class CCharacter;

inline constexpr float kNoRespawn = -1000.0f;  ///< no respawn is due

/// An empty slot is all zero. A player comes in (in use, dead), gets ready, and then changes between alive and dead.
struct RespawnInfo {
    bool m_bInUse = false;         ///< a player holds the slot
    bool m_bObserver = false;      ///< he takes no part in rounds
    bool m_bReady = false;         ///< in the world; only then he is respawned
    bool m_bDead = false;          ///< or waits for his first spawn
    bool m_bInRound = false;       ///< has spawned in this round
    float m_fTimeToRespawn = 0;    ///< seconds, kNoRespawn when none is due
    float m_fBuyTimeLeft = 0;      ///< seconds, 30 from each spawn
    float m_fReviveCountdown = 0;  ///< AI modes: seconds until the game of a player without respawn is over
    /// Go out with the next respawn, and then become the player's own slot until the next round.
    std::uint8_t m_nReviver = kNoPlayer;
    std::uint8_t m_nRevived = kNoPlayer;
    HOBJECT m_hCharacter;

    CCharacter* GetCharacter() const;  ///< null when there is none
    bool WaitsForRespawn() const { return m_bInUse && m_bReady && m_bDead; }
    bool IsAliveInRound() const { return m_bInUse && !m_bObserver && !m_bDead; }
};
