// Sends the soldiers of one team into a Wave match, squad by squad.
#pragma once

class WaveSquadSpawner {
public:
    WaveSquadSpawner();
    ~WaveSquadSpawner();

    void Init(int team);
    void BeginMatch();  ///< the first squads come when the respawn points say, by the new round's clock
    void Update();
    void RaiseAliveCount();
    void LowerAliveCount();
};
