/*
 * Reports successful initialisation although the manager holds no skills; FindActiveSkill returns
 * null.
 */
#include "ai/skills/skill_manager.h"

[[gnu::weak]] bool SkillManager::Init() { return true; }
[[gnu::weak]] void SkillManager::Update() {}
[[gnu::weak]] void SkillManager::Shutdown() {}
[[gnu::weak]] Skill* SkillManager::FindActiveSkill(std::uint32_t, std::uint32_t) { return nullptr; }
