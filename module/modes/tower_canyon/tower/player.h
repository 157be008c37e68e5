/*
 * Gives the tower its own player class, with nothing added.
 */
#pragma once

#include "modes/tower_canyon/player.h"

class CAI3RiveRariv_PlayerController : public CAI3Base_PlayerController {};
