// It has no weapon and looks at nobody. It walks to the core, and bursts wherever it dies.
#pragma once

#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/blast.h"
#include "modes/defence/server_object.h"

class SuicideBoomCrawlerController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
    bool CanChangeTarget(HOBJECT, HOBJECT) override { return false; }
};

class SuicideBoomCrawler : public AI2ServerObject {
public:
    SuicideBoomCrawler() { m_strTypeName = "SuicideBoomCrawler"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    bool CountsForRule() const override { return false; }

private:
    MonsterBlast m_Blast;
};
