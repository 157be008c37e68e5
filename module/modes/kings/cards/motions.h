// Motions that missions order. Nobody reports them: they are recognised from what a client sends anyway.
#pragma once

#include "engine/message.h"
#include "protocol/kings_numbers.h"

#include <span>
#include <vector>

class CCharacter;

enum class MotionAnswer { None, Right, Wrong };

/// Wrong is one of the `wrong` motions, unless it is the expected one.
MotionAnswer ClassifyActionMessage(std::span<const int> wrong, int expected, const CCharacter& character,
                                   MessageReader message);

/// 25 motions in any order. One throws at most once, for want of grenades.
std::vector<int> BuildActionList(std::span<const int> without = {});
