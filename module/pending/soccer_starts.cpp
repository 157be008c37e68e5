/*
 * Weakly answers that soccer respawn points are not used and leaves position and rotation
 * unwritten.
 */
#include "modes/arcade/soccer.h"

[[gnu::weak]] bool UseSoccerRespawnPoints() { return false; }
[[gnu::weak]] bool GetSoccerRespawnPoint(int index, LTVector& position, LTRotation& rotation) { return false; }
