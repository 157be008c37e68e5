// What scripts and clients know about each player of a Wave match. Whoever changes a record changes its members; the
// clients hear of it once a frame.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>

class CCharacter;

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
    std::int32_t m_nBomberCount = 0;  ///< kills that earn his team an air strike
    std::int32_t m_nTurrets = 0;      ///< destroyed by the player
};

/// Null without a record, so in every other mode.
PlayerReplicationInfo* FindPlayerReplicationInfo(HOBJECT player);
std::span<const std::unique_ptr<PlayerReplicationInfo>> GetPlayerReplicationInfos();
/// In the order of the slots, without those who only watch.
void ForEachWavePlayer(const std::function<void(CCharacter&, PlayerReplicationInfo&)>& step);

inline int GetReplicatedTeamIndex(HOBJECT object) {
    constexpr int kUnknownTeam = 0xFFFFFF;
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(object);
    return player ? player->m_TeamIndex : kUnknownTeam;
}

int GetStartLevel(int mapKind);

// The course of the match.

void RebuildReplicationRegistry(int mapKind);  ///< at each round start: new records for all who are there
void CreatePlayerReplicationInfo(CCharacter* character, int mapKind);  ///< at his first spawn, during a match
void RefreshReplicationHealth(CCharacter* character);                  ///< at every other one
/// A client comes in: he hears of all the others, and his player gets a record.
void SendReplicationSnapshot(HCLIENT client, CCharacter* character, int mapKind);
void RemovePlayerReplicationInfo(CCharacter* character);
/// Many things heal a character. In his last stand he has no health.
void FollowHealth(PlayerReplicationInfo& player);
void ClearReplicationRegistry();
void UpdatePlayerReplication();  ///< tells the clients what has changed since the last frame
