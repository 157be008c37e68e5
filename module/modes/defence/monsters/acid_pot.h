// Living bombs. They run at whoever they go for, and burst when they die, wherever that is.
#pragma once

#include "modes/defence/monsters/common/avenger.h"
#include "modes/defence/monsters/common/blast.h"
#include "modes/defence/monsters/common/hunter.h"

// Hunts like the other hunters, but has its own order of targets and ends its fight by detonating
// the monster.
class AcidPotController : public HunterController {
public:
    using HunterController::HunterController;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    float GetCurrentAttackRange() const override { return 500; }

protected:
    void AddFight(MonsterTree& tree) override;
};

// The state that WithLife keeps for one life; the kind record fills it and OnDeath uses it.
struct AcidPotLife {
    MonsterBlast m_Blast;
};

class AcidPot : public WithLife<Avenger, AcidPotLife> {
public:
    AcidPot() { m_strTypeName = "AcidPot"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void DetonateSelf();

protected:
    // `kind` is the prefix of the script names, without the underscore.
    void ReadPotValues(const std::string& kind);
};
