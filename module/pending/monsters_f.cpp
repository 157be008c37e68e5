/*
 * Gives weak defaults for monster states, their controller, node walking and animation names.
 * States find no target and see no reason to drop one, the controller refuses state changes, and
 * CreateDefaultAIState builds none. AIServerObject::CreateController still makes an
 * AIObjectController, so there is an object to call these methods on.
 */
#include "ai/animation_names.h"
#include "ai/controller.h"
#include "ai/node_states.h"

[[gnu::weak]] bool AIState::SearchStructureTarget() { return false; }
[[gnu::weak]] void AIState::CheckTargetLoss() {}
// The question is negative, so false means the target may be kept; true would be the answer that
// rejects it.
[[gnu::weak]] bool AIState::IsTargetInvalid() { return false; }
[[gnu::weak]] bool AIState::IsChaseTimedOut() { return false; }
[[gnu::weak]] void AIState::ChooseSkill() {}
[[gnu::weak]] CCharacter* AIState::FindTargetInRange(float range) const { return nullptr; }
[[gnu::weak]] CCharacter* AIState::FindTargetInEngageRange() const { return nullptr; }
[[gnu::weak]] CCharacter* AIState::SelectMoveTarget() const { return nullptr; }

[[gnu::weak]] bool AIObjectController::Init() { return false; }
[[gnu::weak]] void AIObjectController::ClearStates() {}
[[gnu::weak]] void AIObjectController::Update() {}
[[gnu::weak]] void AIObjectController::ResetToNone() {}
[[gnu::weak]] bool AIObjectController::ChangeState(int kind) { return false; }
[[gnu::weak]] bool AIObjectController::ChangeStateNow(int kind) { return false; }

[[gnu::weak]] LTVector AIDefaultRandomNode::GetNextNodePosition() { return {}; }

// False means the pattern is still running, so a caller must not loop in place waiting for true.
[[gnu::weak]] bool AIDefaultNodePattern::IsPatternFinished() const { return false; }
[[gnu::weak]] LTVector AIDefaultNodePattern::GetNextPatternPoint() { return {}; }

// A null unique_ptr hands over no state, in line with ChangeState answering false.
[[gnu::weak]] std::unique_ptr<AIState> CreateDefaultAIState(int kind, AIServerObjectBase* owner,
                                                            AIObjectController* controller) {
    return nullptr;
}
[[gnu::weak]] void BuildBonusRoundPatterns() {}
[[gnu::weak]] const std::vector<int>* FindBonusRoundPattern(int pattern) { return nullptr; }
// The result is an empty string whatever the arguments, so test it with empty() before using it as
// a name.
[[gnu::weak]] std::string GetAIAnimationName(int animation, std::uint16_t weaponId, bool withoutWeapon, bool jump) {
    return {};
}
[[gnu::weak]] std::string GetWaveAIAnimationName(int animation, std::uint16_t weaponId, std::uint8_t mode) {
    return {};
}
[[gnu::weak]] void AIDefaultRandomNode::Start() {}
[[gnu::weak]] void AIDefaultRandomNode::Update() {}
[[gnu::weak]] void AIDefaultRandomNode::Enter() {}
[[gnu::weak]] void AIDefaultNodePattern::Start() {}
[[gnu::weak]] void AIDefaultNodePattern::Update() {}
[[gnu::weak]] void AIDefaultNodePattern::Enter() {}
