/*
 * Registers the player class that the tower's rule names in GetPlayerClass.
 */
#include "modes/tower_canyon/tower/player.h"

#include "shell/class_registration.h"

REGISTER_CLASS(CAI3RiveRariv_PlayerController);
