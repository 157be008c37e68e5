#include "ai/skills/moving_skills.h"

[[gnu::weak]] int ServerGrabSkill::GetState() const { return 0; }
[[gnu::weak]] int ServerGrabSkill::GetCaughtSlot() const { return -1; }
[[gnu::weak]] int ServerDashAttackSkill::GetPhase() const { return 0; }
[[gnu::weak]] void ServerDashAttackSkill::SetPhase(int) {}
