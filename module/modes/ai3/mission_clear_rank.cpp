/*
 * Takes the calls that reset, compute, complete and send mission ranks; none of them changes or
 * sends anything.
 */
#include "modes/ai3/mission_clear_rank.h"

void CAI3MissionClearRankSystem::Reset() {}
void CAI3MissionClearRankSystem::ComputeRanks(int mission, int reward, bool isSubMissionCleared) {}
void CAI3MissionClearRankSystem::ApplyBoxResults(int reward) {}
void CAI3MissionClearRankSystem::SendRankData() const {}
