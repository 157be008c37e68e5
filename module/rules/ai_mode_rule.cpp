/*
 * Supplies the one shared rule object of this mode, which names the player class, creates its
 * subsystems once the world has started, and passes each update's seconds to the object manager if
 * there is one.
 */
#include "rules/ai_mode_rule.h"

#include "ai/object_manager.h"
#include "modes/mode_rules.h"

CGameRule_AIMode::CGameRule_AIMode() = default;
CGameRule_AIMode::~CGameRule_AIMode() = default;

template <>
GameRule& RuleObject<CGameRule_AIMode>() {
    static CGameRule_AIMode rule;
    return rule;
}

const char* CGameRule_AIMode::GetPlayerClass() { return "AIModePlayerController"; }

void CGameRule_AIMode::OnPostStartWorld() { CreateSubSystems(); }

void CGameRule_AIMode::UpdateEx(AIServerObjectManager* manager, float seconds) {
    if (manager) manager->Update(seconds);
}
