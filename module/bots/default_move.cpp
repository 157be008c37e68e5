// How a bot walks the routes of the map's script.
#include "bots/states.h"

AIBotState_DefaultMove::AIBotState_DefaultMove(AIServerObject_Bot& bot, AIObjectController_Bot& controller)
    : AIBotState(true, kBotStateDefaultMove, bot, controller) {}

void AIBotState_DefaultMove::Reset() {}
void AIBotState_DefaultMove::NextPath() {}
void AIBotState_DefaultMove::NoMoveDie() {}
bool AIBotState_DefaultMove::DoingPointJump() const { return false; }
bool AIBotState_DefaultMove::IsNextLinkJump() const { return false; }
bool AIBotState_DefaultMove::IsUsingOwnStrategicLists(int team) const { return false; }
int AIBotState_DefaultMove::GetStrategicListIndex() const { return -1; }
