// What a soccer level has, and the ball.
#pragma once

#include "shell/math.h"
#include "world/level_object.h"

/// Whoever carries the ball into it scores, unless his team defends it.
class CSoccerGoalZone : public LevelObject {
public:
    bool Touches(HOBJECT object, const LTVector& position) const;  ///< if the object were there

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;
    void OnUpdate() override;

    Box m_Box;
    std::int32_t m_nTeam = 0;  ///< defends it
};

/// The rule makes it for each round. The level has an object "Ball" where it lies at the kick-off.
class CSoccerBall : public LevelObject {
public:
    void PutBack();  ///< to where it lies at the kick-off, and tells everybody
    void RenewCreationMessage();

private:
    void OnAllObjectsCreated() override;
    void MoveToKickOff();

    LTVector m_vKickOff;
    LTRotation m_rKickOff;
    std::uint32_t m_nRenewed = 0;  ///< clock
};
