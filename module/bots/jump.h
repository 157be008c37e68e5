// How a bot jumps and falls.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <optional>

class AIServerObject_Bot;

/// Where a jump has got. The movers of squad bots go by the same.
enum class BotAirState {
    OnLand,
    Rising,
    Falling,     ///< after a jump
    OffTheEdge,  ///< falls without one
};

/// A flight over a link of the navigation mesh: nav/flight.h.
struct BotFlight {
    float speed = 0, gravity = 0, angle = 0;
    float time = 0;  ///< seconds
    float rate = 1;  ///< of its clock
};

namespace AIBot {

/// Of who stands on the ground below; nothing where there is none.
std::optional<float> FindStandHeight(const LTVector& place);

class JumpController_Bot {
public:
    explicit JumpController_Bot(AIServerObject_Bot& bot) : m_Bot(bot) {}

    BotAirState GetAirState() const { return m_Jump.state; }
    bool IsOnLand() const { return m_Jump.state == BotAirState::OnLand; }
    /// It jumps from one end of a link to the other, and does nothing else before it has got there.
    bool IsLinkJumpPending() const { return m_Jump.kind == Kind::Link || m_Jump.kind == Kind::Flight; }

    void JumpTowardGoal();  ///< the point that it walks to, unless that is near
    /// Nothing at less than 200 in a second. `gain` is the share of its speed that it wins in each second: with one,
    /// it goes no farther than `way`.
    void JumpForwards(const LTVector& way, float speed, float gain = 0);
    /// It passes that far above the target, or higher.
    void JumpAlongLink(const LTVector& target, float clearance = 30);
    void StartParabola(const BotFlight& flight, const LTVector& from, const LTVector& to);
    void Land();  ///< on the ground below, whatever it was doing
    void Update(float seconds);

private:
    enum class Kind { None, Link, TowardGoal, Flight };

    struct Jump {
        BotAirState state = BotAirState::OnLand;
        Kind kind = Kind::None;
        LTVector direction;  ///< over the ground
        float speed = 0;     ///< the same; except over a link, stance and weapon slow it down
        float gain = 0;
        float startHeight = 0;
        float verticalSpeed = 0;  ///< of the fall
        float rise = 0;           ///< of a link jump: up to its top
        float curve = 0;          ///< of the same: how much of that it rises smoothly, after a first leap
        float time = 0;           ///< seconds since its start
        LTVector start, target;
        BotFlight flight;
        std::uint32_t startTime = 0;  ///< of the flight; clock, ms
    };

    void UpdateLanding();
    void UpdateParabola();
    void UpdateAir(float seconds);
    float Rise(float height, float seconds);
    void StartToFall(BotAirState state);

    AIServerObject_Bot& m_Bot;
    Jump m_Jump;
};

}  // namespace AIBot
