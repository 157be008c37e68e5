/*
 * Holds weak lookups for AISkillList and weak state methods for several server skills. The list
 * reports failed initialisation and finds no skill or slot, and the skill setters store nothing
 * for the getters to return.
 */
#include "ai/skills/skill_list.h"

#include "ai/skills/steered_skills.h"

[[gnu::weak]] bool AISkillList::Init(AIServerObject*) { return false; }
[[gnu::weak]] void AISkillList::Clear() {}
[[gnu::weak]] void AISkillList::EndActiveSkills() {}
// Null for any id, like FindSlot and ChooseSkill, so the result must be checked.
[[gnu::weak]] Skill* AISkillList::GetSkill(std::uint32_t) { return nullptr; }
[[gnu::weak]] AISkillSlot* AISkillList::FindSlot(std::uint32_t) { return nullptr; }
[[gnu::weak]] Skill* AISkillList::ChooseSkill() { return nullptr; }

[[gnu::weak]] bool ServerAIDestructSkill::DeathBlast(AIServerObject*) { return false; }
// Remains 0 after SetPhase(2), since the setter keeps no value.
[[gnu::weak]] int ServerDashAttackSkill::GetPhase() const { return 0; }
[[gnu::weak]] void ServerDashAttackSkill::SetPhase(int) {}
// Gives -1 because 0 could be mistaken for a slot number.
[[gnu::weak]] int ServerGrabSkill::GetCaughtSlot() const { return -1; }
[[gnu::weak]] int ServerGrabSkill::GetState() const { return 0; }
[[gnu::weak]] LTVector ServerGrabSkill::NextPoint() { return {}; }
[[gnu::weak]] void ServerGrabSkill::BeginThrow() {}
[[gnu::weak]] void CServerSpinAttackTwohandSkill::OnArrive() {}
// Returned by pointer so that null can mean no target, unlike NextPoint, which returns a vector by
// value.
[[gnu::weak]] const LTVector* CServerSpinAttackTwohandSkill::GetTargetPoint() const { return nullptr; }
[[gnu::weak]] void CServerSpinAttackOnehandSkill::OnArrive() {}
[[gnu::weak]] const LTVector* CServerSpinAttackOnehandSkill::GetTargetPoint() const { return nullptr; }
[[gnu::weak]] void CServerSpinAttackTwohandSkill::Finish() {}
[[gnu::weak]] void CServerSpinAttackOnehandSkill::Finish() {}
