/*
 * Gives soccer and tagging round starts weak, empty free functions.
 */
#include "ai/level/event_objects.h"
#include "modes/arcade/soccer.h"
#include "modes/arcade/tagging.h"

[[gnu::weak]] void OnSoccerRoundStart() {}
[[gnu::weak]] void OnTaggingRoundStart() {}
