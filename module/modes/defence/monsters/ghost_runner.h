// It runs to the core and does nothing else.
#pragma once

#include "modes/defence/controller.h"
#include "modes/defence/server_object.h"

// The controller keeps the inherited constructors and brings its own behaviour tree; the monster
// names its kind, creates that controller and loads its own record.
class GhostRunnerController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
};

class GhostRunner : public AI2ServerObject {
public:
    GhostRunner() { m_strTypeName = "GhostRunner"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
};
