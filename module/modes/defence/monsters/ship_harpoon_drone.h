// The BattleShip's drone without a weapon: it jumps on board, runs to the core, and bursts when it is shot on the way.
#pragma once

#include "modes/defence/monsters/common/blast.h"
#include "modes/defence/server_object.h"
#include "shell/timers.h"

struct ShipHarpoonDroneLife {
    TimeController m_LandingWait;
};

class BattleShipHarpoonDrone : public WithLife<AI2ServerObject, ShipHarpoonDroneLife> {
public:
    BattleShipHarpoonDrone() { m_strTypeName = "BattleShipHarpoonDrone"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    void UpdateWallJump() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

    bool IsReady() const { return !m_LandingWait.IsRunning(); }

private:
    MonsterBlast m_Blast;
};
