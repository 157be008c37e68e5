#include "ai/skills/skill_manager.h"

SkillManager::SkillManager(std::unique_ptr<SkillCreator> creator) : m_pCreator(std::move(creator)) {}
SkillManager::~SkillManager() = default;
