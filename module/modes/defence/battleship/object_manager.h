// The manager of the BattleShip map's monsters. The rule hears of each that has come, so that a search light can
// follow.
#pragma once

#include "modes/defence/object_manager.h"

class AI2BattleShipServerObjectManager : public AI2ServerObjectManager {
public:
    bool SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) override;
};
