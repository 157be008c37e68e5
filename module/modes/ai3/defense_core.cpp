/*
 * Gives read access to a wall core's kind, health, full health and radius.
 */
#include "modes/ai3/defense_core.h"

int AI3DefenseCore::GetKind() const { return m_nKind; }
float AI3DefenseCore::GetHealth() const { return m_fHealth; }
float AI3DefenseCore::GetMaxHealth() const { return m_fMaxHealth; }
float AI3DefenseCore::GetRadius() const { return m_fRadius; }
