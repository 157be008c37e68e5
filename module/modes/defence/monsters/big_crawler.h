// It follows its path, claws players on the way, and splits into two small ones when a player kills it.
#pragma once

#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/avenger.h"
#include "modes/defence/monsters/common/claw_weapon.h"

/// Others hunt in the same way, and stop only for the first player whom they turn to.
class BigCrawlerController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    bool HasAttackTarget() override { return !IsBusy() && IsTargetPlayerOrWeapon(); }
    void SetTargetCharacter(CCharacter* character) override;
};

class BigCrawler : public Avenger {
public:
    BigCrawler() { m_strTypeName = "BigCrawler"; }
    const char* GetWeaponClass() const override { return "BigCrawlerWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

protected:
    virtual const char* GetChildClass() const { return "Crawler"; }  ///< what comes out of it

private:
    void Split() const;
};

class BigCrawlerWeapon : public ClawWeapon {
public:
    BigCrawlerWeapon();
};
