#include "modes/defence/monsters/ghost_runner.h"

#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "shell/class_registration.h"

REGISTER_CLASS(GhostRunner);

std::unique_ptr<AIObjectController> GhostRunner::CreateController() {
    return std::make_unique<GhostRunnerController>(this);
}

void GhostRunner::LoadKindRecord() {
    AI2ServerObject::LoadKindRecord();
    ReadKindValues("GhostRunner", 900);
    ApplyGradeScale();
}

/// It doesn't jump, so it need not wait for the end of a jump either.
void GhostRunnerController::BuildBehaviorTree() {
    MonsterTree(*this).While({}).Add<SequentialNode>().Add<MoveTowardPath>(kWayPointReach);
}
