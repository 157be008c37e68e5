// The ground around a tower: players of its team recover there.
#pragma once

#include "shell/timers.h"
#include "world/volume.h"

class CTurretVolume : public WaveVolume {
public:
    void SetTeamAndRecovery(int team, int amount) { m_nTeam = team, m_nRecovery = amount; }
    void OnTowerDestroyed();  ///< it goes, too

    void OnUpdate() override;
    void OnAllObjectsCreated() override;
    void ReadProp(ObjectCreateInfo& info) override;
    bool CanEnter(HOBJECT object) override;
    void OnEnter(HOBJECT object, float force) override;
    void OnLeave(HOBJECT object) override;

private:
    void Recover();

    std::int32_t m_nTeam = 0;
    std::int32_t m_nRecovery = 0;       ///< health at each tick
    std::vector<HOBJECT> m_Recovering;  ///< in the order of entry
    TimeController m_Tick;
};
