/*
 * A monster whose tree holds nothing but the walk along its path; the grade scale comes after the
 * kind's values because it multiplies them.
 */
#include "modes/ai2/monsters/ghost_runner.h"

#include "modes/ai2/monsters/common/tree.h"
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

void GhostRunnerController::BuildBehaviorTree() { MonsterTree(*this).WalkPath(); }
