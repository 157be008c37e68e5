/*
 * Gives the tower a player type of its own, which adds nothing to the shared one.
 */
#pragma once

#include "modes/ai3/player.h"

class CAI3RiveRariv_PlayerController : public CAI3Base_PlayerController {};
