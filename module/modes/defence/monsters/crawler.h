// Small and short-lived: it comes out of a big crawler, goes for whoever killed that, and dies when it finds nobody.
#pragma once

#include "ai/life.h"
#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/server_object.h"

struct CrawlerMind {
    float m_fIdleTime = 0;  ///< seconds without a target
};

class CrawlerController : public WithLife<AI2ObjectController, CrawlerMind> {
public:
    using WithLife::WithLife;
    void BuildBehaviorTree() override;
    void Update() override;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    bool HasAttackTarget() override { return !IsBusy() && IsTargetPlayerOrWeapon(); }
    void SetTargetCharacter(CCharacter* character) override;

private:
    void PickRandomPlayerTarget();
};

class Crawler : public AI2ServerObject {
public:
    Crawler() { m_strTypeName = "Crawler"; }
    const char* GetWeaponClass() const override { return "CrawlerWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    bool CountsForRule() const override { return false; }
};

class CrawlerWeapon : public ClawWeapon {
public:
    CrawlerWeapon();
};
