// The soccer mode, for everybody outside it.
#pragma once

bool IsSoccerMap();
bool IsSoccerGoalPending();          ///< after a goal: no damage, no pick-up, no further goal. False without the mode
void SetSoccerBallState(int state);  ///< 0 carried, 1 loose, 2 at rest
