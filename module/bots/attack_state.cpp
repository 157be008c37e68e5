#include "bots/attack_state.h"

void AIBotAttackState::Start() {}
void AIBotAttackState::Enter() {}
void AIBotAttackState::Update() {}
void AIBotAttackState::Exit() {}
void AIBotAttackState::MeleeRushCheck() {}
void AIBotAttackState::UpdateBurst() {}
bool AIBotAttackState::IsTargetInEngageRange() const { return false; }
