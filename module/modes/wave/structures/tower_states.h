// What a tower does in its phases: it waits for an enemy, warns, attacks, and rests.
#pragma once

#include "modes/wave/structures/tower_controller.h"

#include <memory>

class TowerState {
public:
    explicit TowerState(TowerContoller& controller) : m_Controller(controller) {}
    virtual ~TowerState() = default;

    virtual void Begin() {}
    virtual void Update() {}  ///< twice at each update of the controller
    virtual void End() {}
    virtual void FindTarget() {}
    virtual bool IsHurtBy(const DamageStruct& hit) const { return true; }
    virtual void OnAllyDamaged(HOBJECT ally, HOBJECT attacker, const DamageStruct& hit) {}

protected:
    TowerContoller& m_Controller;
};

std::unique_ptr<TowerState> MakeTowerState(TowerPhase phase, TowerContoller& controller);
