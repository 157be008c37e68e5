// Where somebody looks.
#pragma once

#include "engine/types.h"

class CCharacter;

/// Of people and bots. The engine's object stands upright: it has the heading, which follows warps, but no pitch. What
/// needs the heading alone asks the engine.
LTRotation GetAimRotation(const CCharacter& character);
