// A plain monster of the tower, and the one of its bonus stage.

#include "modes/defence/tree_leaves.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/monsters/penguin_hunter.h"
#include "shell/class_registration.h"

namespace {

// Picks a target, follows it and uses attack 0 within that attack's range.
class FireSpeediloController : public AI3ObjectController {
public:
    using AI3ObjectController::AI3ObjectController;
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        tree.Hunt<AI2MoveTowardTarget>();
        tree.Attack({tree.IsInRangeOf(0)}, {0});
    }
};

// Takes its hunting from PenguinHunter and only lays out the tree here.
class BonusRoundFireSpeediloController : public PenguinHunter<AI3ObjectController> {
public:
    using PenguinHunter::PenguinHunter;
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        // Unlike Hunt, this branch has no target finder: it moves toward whatever target is
        // already set. Using Hunt here would let AgroTargetFinder choose as well.
        tree.While({}).Add<AI2MoveTowardTarget>();
        tree.Attack({tree.IsInRangeOf(0)}, {0});
    }
};

}  // namespace

class FireSpeedilo : public AI3ServerObject {
public:
    FireSpeedilo() { m_strTypeName = "FireSpeedilo"; }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<FireSpeediloController>(this);
    }
};
REGISTER_CLASS(FireSpeedilo);

// Differs from its base only in type name and controller.
class BonusRoundFireSpeedilo : public FireSpeedilo {
public:
    // The base's constructor has run before and set its own name, which this one replaces.
    BonusRoundFireSpeedilo() { m_strTypeName = "BonusRoundFireSpeedilo"; }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<BonusRoundFireSpeediloController>(this);
    }
};
REGISTER_CLASS(BonusRoundFireSpeedilo);

// All behaviour comes from PenguinWeapon, which is given the class's name.
class BonusRoundFireSpeediloWeapon : public PenguinWeapon {
public:
    BonusRoundFireSpeediloWeapon() : PenguinWeapon("BonusRoundFireSpeediloWeapon") {}
};
REGISTER_CLASS(BonusRoundFireSpeediloWeapon);
