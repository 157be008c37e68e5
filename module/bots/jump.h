// How a bot jumps and falls.
#pragma once

#include "engine/types.h"

class AIServerObject_Bot;

/// Where a jump has got. The movers of squad bots go by the same.
enum class BotAirState {
    OnLand,
    Rising,
    Falling,     ///< after a jump
    OffTheEdge,  ///< falls without one
};

namespace AIBot {

class JumpController_Bot {
public:
    explicit JumpController_Bot(AIServerObject_Bot& bot) : m_Bot(bot) {}

    BotAirState GetAirState() const { return m_eAirState; }
    bool IsOnLand() const { return m_eAirState == BotAirState::OnLand; }
    bool IsLinkJumpPending() const;  ///< it looks for the ground at the link's end

    void JumpTowardGoal();
    void JumpAlongLink(const LTVector& target);
    void StartParabola(const LTVector& from, const LTVector& to);  ///< over a link of the navigation mesh
    void Land();
    void Update(float seconds);

private:
    AIServerObject_Bot& m_Bot;
    BotAirState m_eAirState = BotAirState::OnLand;
};

}  // namespace AIBot
