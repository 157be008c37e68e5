/*
 * Takes the calls to reset and award mission boxes, and changes nothing on either.
 */
#include "modes/ai3/mission_clear_box.h"

void CAI3MissionClearBoxSystem::Reset() {}
void CAI3MissionClearBoxSystem::AwardBoxes(int mission, int reward, bool isSubMissionCleared) {}
