// The spawners that send the soldiers of both teams.
#pragma once

#include "engine/types.h"

#include <array>
#include <memory>

class AIServerObjectManager;
class WaveSquadSpawner;

class WaveSquadPair {
public:
    static WaveSquadPair& GetInstance();

    WaveSquadPair();
    ~WaveSquadPair();

    void Create();   ///< once for each world: its respawn points enter them
    void Release();  ///< before the next one
    void BeginMatch();
    void RemoveSoldiers();                         ///< with their squads, after a match
    void Update(AIServerObjectManager& manager);   ///< the soldiers' part of each frame
    void OnSquadCounter(int team);                 ///< a soldier has joined his team
    void OnSquadMemberEvent(HOBJECT soldier);      ///< and has left it
    WaveSquadSpawner* GetSpawner(int team) const;  ///< null for no team, and in a world without soldiers

    bool m_bGameOver = false;  ///< a team has won: the soldiers stand still

private:
    std::array<std::unique_ptr<WaveSquadSpawner>, 2> m_pSquad;
};
