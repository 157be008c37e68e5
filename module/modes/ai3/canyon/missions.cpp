/*
 * Keeps no missions: loading leaves the map empty, and every id reads as not begun.
 */
#include "modes/ai3/canyon/missions.h"

void CAI3DezivIdovurMissionMgr::LoadMissions() {}
int CAI3DezivIdovurMissionMgr::GetMissionState(int id) const { return kMissionNotBegun; }
void CAI3DezivIdovurMissionMgr::ChangeMissionState(int id, int state, float value) {}
void CAI3DezivIdovurMissionMgr::SendMissionStatesTo(HCLIENT client) {}
void CAI3DezivIdovurMissionMgr::UpdateMissions(float seconds) {}
