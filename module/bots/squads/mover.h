// What moves a squad bot to where its squad wants it. In the air its jump controller does (bots/jump.h).
#pragma once

#include "bots/squads/path_finder.h"
#include "engine/types.h"

class AIServerObject_Squad_Bot;

namespace BotMode {

/// A part of the bot.
class MoveController {
public:
    explicit MoveController(AIServerObject_Squad_Bot& bot) : m_Bot(bot) {}

    void Update(float seconds);  ///< by the match's rule, each frame
    void Reset();                ///< with each life
    void Stop();
    void SetDestination(const LTVector& position);  ///< it tells its squad when it gets there, or as near as it can
    void SetHoldFacing(bool hold) { m_State.holdsFacing = hold; }  ///< it doesn't look where it goes
    void JumpTo(const LTVector& target);
    void RandomJump();
    void OnLanded();
    void SetRandomJump(bool on, int percent);  ///< now and then, on its way

    bool IsIdle() const { return !m_State.moves; }  ///< it has arrived, or nowhere to go
    bool IsJumping() const;                         ///< to a point; nothing stops it then
    bool IsRandomJumpOn() const { return m_State.jumps; }

private:
    struct State {
        LTVector destination, waypoint;
        bool moves = false;
        bool holdsFacing = false;
        float time = 0;  ///< seconds since the last step
        bool jumps = false;
        int jumpChance = 0;  ///< percent
        float jumpTime = 1;  ///< seconds since it last drew one
    };

    void GoTo(const LTVector& waypoint);
    void GoOn();  ///< to the next corner, or it has arrived
    void Arrive();
    void Step(float seconds);
    void DrawJump(float seconds);
    float GetSpeed() const;

    AIServerObject_Squad_Bot& m_Bot;
    PathFinder_Navi m_Way;
    State m_State;
    bool m_bTellsArrival = false;
};

}  // namespace BotMode
