// Sends the soldiers of one team into a Wave match, squad by squad.
#pragma once

#include "modes/wave/soldiers/soldier.h"

#include <cstdint>
#include <vector>

class WaveSquadSpawner {
public:
    void AddRecord(const CWaveAIControlTable::TableData& record);  ///< the last one says when squads come
    void BeginMatch();  ///< the first squads come when the respawn points say, by the new round's clock
    void Update();
    void RaiseAliveCount();
    void LowerAliveCount();
    bool CanSpawn() const;

private:
    void Spawn();

    std::vector<CWaveAIControlTable::TableData> m_Records;
    // Seconds of the round's clock.
    std::int64_t m_nFirstSpawn = 5;
    std::int64_t m_nNextSpawn = 5;
    std::int64_t m_nInterval = 30;
    bool m_bCountPlayerKills = false;  ///< those of every second batch count
    std::uint8_t m_nAlive = 0;
};
