#include "modes/team/spy/rule.h"

#include "modes/mode_rules.h"

namespace Spy {

GameRule_Spy& GameRule_Spy::GetInstance() {
    static GameRule_Spy rule;
    return rule;
}

void GameRule_Spy::OnSpyStateChanged(std::uint8_t, SpyState) {}
void GameRule_Spy::OnQuestResult(HOBJECT, int, Quest::Result) {}

}  // namespace Spy

template <>
GameRule& RuleObject<Spy::GameRule_Spy>() {
    return Spy::GameRule_Spy::GetInstance();
}
