// What clients see a bot do.
#pragma once

#include "engine/types.h"

#include <cstdint>

class AIServerObject_Bot;

enum class BotDirection { Forwards, Backwards, Right, Left };

class BotAnimationController {
public:
    explicit BotAnimationController(AIServerObject_Bot& bot) : m_Bot(bot) {}

    void Reset();  ///< nothing plays
    void Update();
    bool IsBusy() const;  ///< with something that is played once
    bool IsMeleeInProgress() const;

    void PlayIdle(bool crouch, bool force);
    void PlayMove(BotDirection direction, bool crouch, bool walk);
    void PlayJumpOrCrouch(bool crouch);
    void PlayReload(int shellStep);  ///< -1: the whole magazine
    void PlayShot();
    void PlayMelee(std::uint16_t weaponId, HOBJECT target, int attackKind);

private:
    [[maybe_unused]] AIServerObject_Bot& m_Bot;
};
