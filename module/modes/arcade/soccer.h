// The soccer mode, for everybody outside it.
#pragma once

bool IsSoccerMap();
bool IsSoccerGoalPending();  ///< after a goal: no damage, no pick-up, no further goal. False without the mode
void OnSoccerRoundStart();   ///< from now on, players start where the mode says
