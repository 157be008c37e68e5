/*
 * Starts the grade system afresh for a map; ApplyGrade leaves the monster as it is.
 */
#include "modes/ai3/difficulty_grade.h"

// The wipe comes first, since it would also clear a name set before it.
void CAI3DifficultyGradeSystem::Reset(const std::string& map) { *this = {}, m_strMap = map; }
void CAI3DifficultyGradeSystem::ApplyGrade(AI3ServerObject& monster, float healthRate) const {}
