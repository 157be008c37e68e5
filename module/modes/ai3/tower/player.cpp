/*
 * Registers the tower's player class, whose name the tower's rule returns from GetPlayerClass.
 */
#include "modes/ai3/tower/player.h"

#include "shell/class_registration.h"

REGISTER_CLASS(CAI3RiveRariv_PlayerController);
