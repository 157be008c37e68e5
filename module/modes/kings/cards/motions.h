// Motions that missions order. Nobody reports them: they are recognised from what a client sends anyway.
#pragma once

#include "engine/message.h"

#include <span>
#include <vector>

class CCharacter;

/// The numbers go to the clients.
enum OrderedMotion : int {
    kMotionNone,
    kMotionRun,
    kMotionRunBack,
    kMotionRunLeft,
    kMotionRunRight,
    kMotionWalk,
    kMotionCrouch,
    kMotionJump,
    kMotionDropGun,
    kMotionTakeSecondGun,
    kMotionTakeBlade,
    kMotionShoot,
    kMotionReload,
    kMotionStrike,
    kMotionThrow,
    kMotionShootSecondGun,
};

enum class MotionAnswer { None, Right, Wrong };

/// Wrong is one of the `wrong` motions, unless it is the expected one.
MotionAnswer ClassifyActionMessage(std::span<const int> wrong, int expected, const CCharacter& character,
                                   MessageReader message);

/// 25 motions in any order. One throws at most once, for want of grenades.
std::vector<int> BuildActionList(std::span<const int> without = {});
