/*
 * Takes the bonus stage's calls without changing its state, and counts no level as a bonus round.
 * The state begins as kNone, so IsActive gives false unless other code writes to the public
 * m_eState.
 */
#include "modes/ai3/tower/bonus_stage.h"

void CAI3RiveRariv_BonusStageSystem::ReadScriptValues() {}
bool CAI3RiveRariv_BonusStageSystem::IsBonusRoundLevel(int level) const { return false; }
bool CAI3RiveRariv_BonusStageSystem::IsClearRoundNumber(int level) const { return false; }
void CAI3RiveRariv_BonusStageSystem::ChangeState(State state) {}
void CAI3RiveRariv_BonusStageSystem::Update(float seconds) {}
void CAI3RiveRariv_BonusStageSystem::EndProgress() {}
void CAI3RiveRariv_BonusStageSystem::OnLogInClient(HCLIENT client) {}
