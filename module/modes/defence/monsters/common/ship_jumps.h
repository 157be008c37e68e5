// On the BattleShip map monsters leap faster than their way says, above all when they arrive. A part of a controller's
// life:
//
//     struct TrooperMind { ShipJumps m_Jumps; };
//     void SetJump(const LTVector& target, float timeRate, float angle, float launchSpeed) override {
//         WithLife::SetJump(target, timeRate + m_Jumps.TakeAddSpeed(*m_pOwnerEx), angle, launchSpeed);
//     }
#pragma once

class AIServerObjectEx;

class ShipJumps {
public:
    /// For the next jump. `fromAir`: who arrives from high above has a speed of his own.
    float TakeAddSpeed(AIServerObjectEx& monster, bool fromAir = false);

    bool m_bFirst = true;  ///< the next one is that of its arrival
};
