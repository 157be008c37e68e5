// What moves a squad bot to where its squad wants it.
#pragma once

#include "bots/bot_state.h"
#include "engine/types.h"

#include <memory>

class AIServerObject_Squad_Bot;

namespace BotMode {

class ObjectMover;

/// A part of the bot. Before Init it has no mover, and does nothing.
class MoveController {
public:
    explicit MoveController(AIServerObject_Squad_Bot& bot);
    ~MoveController();

    void Init();                 ///< once the bot's other parts are there
    void Update(float seconds);  ///< by the match's rule, each frame
    void Reset();                ///< with each life
    void Stop();
    void SetDestination(const LTVector& position);
    void SetMoveStyle(BotStance style);
    void SetHoldFacing(bool hold);  ///< it doesn't look where it goes
    void JumpTo(const LTVector& from, const LTVector& to);
    void RandomJump();
    void OnLanded();
    void SetRandomJump(bool on, int percent);  ///< now and then, on its way

    LTVector GetPosition() const;
    LTVector GetVelocity() const;
    LTVector GetDestination() const;
    bool IsIdle() const;  ///< it has arrived, or nowhere to go
    bool IsCrouching() const;
    bool IsJumping() const;  ///< to a point; nothing stops it then
    bool IsRandomJumpOn() const;

private:
    AIServerObject_Squad_Bot& m_Bot;
    std::unique_ptr<ObjectMover> m_pMover;
};

}  // namespace BotMode
