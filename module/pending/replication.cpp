/*
 * Returns null for any object, so callers must check the result.
 */
#include "modes/wave/replication.h"

[[gnu::weak]] PlayerReplicationInfo* FindPlayerReplicationInfo(HOBJECT) { return nullptr; }
