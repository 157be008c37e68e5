// The controllers of monsters that leap about the BattleShip map:
//
//     class MortarBotController : public ShipJumper<EnergySpeaterController, ShipArrival::FromAir> { … };
#pragma once

#include "ai/life.h"
#include "ai/scripted/server_object_ex.h"
#include "modes/defence/monsters/common/ship_jumps.h"

/// How its first jump differs from the others.
enum class ShipArrival { Usual, HighJump, FromAir };

template <ShipArrival arrival>
struct ShipJumperMind {
    ShipJumps m_Jumps{.m_bFirst = arrival != ShipArrival::Usual};
};

template <class Base, ShipArrival arrival = ShipArrival::HighJump>
class ShipJumper : public WithLife<Base, ShipJumperMind<arrival>> {
    using Parent = WithLife<Base, ShipJumperMind<arrival>>;

public:
    using Parent::Parent;
    void SetJump(const LTVector& target, float timeRate, float angle, float launchSpeed) override {
        const float addSpeed = this->m_Jumps.TakeAddSpeed(*this->m_pOwnerEx, arrival == ShipArrival::FromAir);
        Parent::SetJump(target, timeRate + addSpeed, angle, launchSpeed);
    }
};
