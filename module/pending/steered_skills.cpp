/*
 * Weakly defines steering callbacks for dash and spin attacks that hold no progress and name no
 * target point.
 */
#include "ai/skills/steered_skills.h"

// SetPhase drops its value, so the phase reads 0 whatever was set before.
[[gnu::weak]] int ServerDashAttackSkill::GetPhase() const { return 0; }
[[gnu::weak]] void ServerDashAttackSkill::SetPhase(int) {}
[[gnu::weak]] void CServerSpinAttackTwohandSkill::OnArrive() {}
[[gnu::weak]] const LTVector* CServerSpinAttackTwohandSkill::GetTargetPoint() const { return nullptr; }
[[gnu::weak]] void CServerSpinAttackOnehandSkill::OnArrive() {}
[[gnu::weak]] const LTVector* CServerSpinAttackOnehandSkill::GetTargetPoint() const { return nullptr; }
[[gnu::weak]] void CServerSpinAttackTwohandSkill::Finish() {}
[[gnu::weak]] void CServerSpinAttackOnehandSkill::Finish() {}
