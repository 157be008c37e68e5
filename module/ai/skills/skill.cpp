#include "ai/skills/skill.h"

Skill::~Skill() = default;
