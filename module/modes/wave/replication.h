// What scripts and clients know about each player of a Wave match.
#pragma once

#include "engine/types.h"

#include <cstdint>

struct PlayerReplicationInfo {
    HOBJECT m_hPlayer;
    std::int32_t m_TeamIndex = -1;
    std::int32_t m_Health = 0;
    std::int32_t m_MaxHealth = 0;
    std::int32_t m_DeathCount = 0;
    std::int32_t m_Level = 1;
    std::int32_t m_Exp = 0;
    std::int32_t m_KillCount = 0;
    std::uint16_t m_TechCardType = 0;  ///< item id of the card in use
    std::int32_t m_nAssists = 0;
    std::int32_t m_nBomberCount = 0;
    std::int32_t m_nTurrets = 0;  ///< destroyed by the player
};

/// Null without a record, so in every other mode.
PlayerReplicationInfo* FindPlayerReplicationInfo(HOBJECT player);

inline int GetReplicatedTeamIndex(HOBJECT object) {
    constexpr int kUnknownTeam = 0xFFFFFF;
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(object);
    return player ? player->m_TeamIndex : kUnknownTeam;
}
