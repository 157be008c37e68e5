// Room to fight in: how far a bot can go straight on, and ways to and fro between two such places.
#pragma once

#include "engine/types.h"

class AIServerObject_Bot;

/// The last place in a direction over the ground that can be walked to, at most so far away.
LTVector ProbeWay(const LTVector& from, const LTVector& direction, float distance);

/// Paces across the line from where it has begun to somebody.
class BotPacing {
public:
    explicit BotPacing(AIServerObject_Bot& bot) : m_Bot(bot) {}

    // False when it has too little room, and while it is in the air.

    bool Begin(const LTVector& toward);
    bool GoOn(const LTVector& toward);  ///< somebody may have moved

private:
    bool Plan(const LTVector& toward);
    void GoToSide();

    AIServerObject_Bot& m_Bot;
    LTVector m_vAnchor;
    LTVector m_vSideA, m_vSideB;
    LTVector m_vGoal;
    bool m_bSideA = false;
};
