#include "ai/skills/steered_skills.h"

[[gnu::weak]] int ServerGrabSkill::GetCaughtSlot() const { return -1; }
[[gnu::weak]] int ServerGrabSkill::GetState() const { return 0; }
[[gnu::weak]] LTVector ServerGrabSkill::NextPoint() { return {}; }
[[gnu::weak]] void ServerGrabSkill::BeginThrow() {}
