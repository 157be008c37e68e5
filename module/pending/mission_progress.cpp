/*
 * Ignores mission events and changes no progress, unless an ordinary definition overrides it.
 */
#include "character/mission_progress.h"

[[gnu::weak]] void MissionProgress::OnEvent(MissionEvent event) {}
