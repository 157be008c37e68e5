// Keeps every client's copy of who is a spy.
#pragma once

#include "engine/types.h"
#include "modes/team/spy/player.h"
#include "shell/singleton.h"

#include <cstdint>
#include <vector>

class SpyReplicationServerAgent : public CSingleton<SpyReplicationServerAgent> {
public:
    void Reset() { m_Records.clear(); }                  ///< forgets everybody
    void AddRecord(std::uint8_t player);                 ///< begins anew for a player whom it knows
    void SetState(std::uint8_t player, SpyState state);  ///< of one whom it knows
    void Update();                                       ///< tells all clients what has changed
    void OnClientLogIn(HCLIENT client, const CCharacter& character);
    void OnClientLogOut(const CCharacter& character);

private:
    struct Record {
        std::uint8_t m_nPlayer;
        SpyState m_nState = SpyState::Regular;
        SpyState m_nPublished{-1};  ///< at first nothing
    };

    std::vector<Record>::iterator Find(std::uint8_t player);

    std::vector<Record> m_Records;  ///< in the order in which the players came
};
