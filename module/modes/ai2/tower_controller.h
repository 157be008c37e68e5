// The tower that a defence core carries on the Shipyard map. The core makes it and forwards what players want.
#pragma once

#include "engine/types.h"

#include <memory>

class CAI2ShipyardTowerController {
public:
    explicit CAI2ShipyardTowerController(HOBJECT tower) : m_hTower(tower) {}
    virtual ~CAI2ShipyardTowerController() = default;

    /// Of the kind that the scripts choose, ready for use.
    static std::unique_ptr<CAI2ShipyardTowerController> Create(HOBJECT core);

    virtual void Init(float operatingTime) {}  ///< seconds
    virtual void Update(float seconds) {}
    virtual void Equip(HOBJECT rider) {}
    virtual void Cancel(HOBJECT sender) {}
    virtual void ChangeState(int state) {}
    virtual void Sync(HCLIENT client) {}  ///< null: all
    virtual void Fire(HOBJECT sender, const LTVector& point) {}

protected:
    HOBJECT m_hTower;
};
