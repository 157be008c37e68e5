/*
 * Defines a hunter with a single attack. Its weapon takes the kind and the name of the damage
 * range as arguments, so that another monster can have the same blow with its own script values.
 */
#include "modes/defence/monsters/stagger.h"

#include "modes/defence/monsters/common/tree.h"
#include "shell/class_registration.h"

REGISTER_CLASS(Stagger);
REGISTER_CLASS(StaggerWeapon);

std::unique_ptr<AIObjectController> Stagger::CreateController() { return std::make_unique<StaggerController>(this); }

void Stagger::LoadKindRecord() {
    Avenger::LoadKindRecord();
    ReadKindValues("Stagger", 2, kCentimetres);
    ReadScriptValues({{"Stagger_SearchCharacterRange", &m_fSearchRange, 10, kCentimetres}});
    ApplyGradeScale();
}

// The weapon has one attack, so the full hundred goes to it.
void StaggerController::AddFight(MonsterTree& tree) { tree.Fight(100); }

StaggerWeapon::StaggerWeapon(const char* kind, const char* damageRangeName)
    : ClawWeapon({.kind = kind,
                  .attacks = {{.animation = "",
                               .shown = kAnimAttack,
                               .range = 3,
                               .interval = 3,
                               .damage = 15,
                               .intervalName = "Attack1_Interval1"}},
                  .damageRangeName = damageRangeName}) {}

/// It turns to its target before the blow, too.
void StaggerWeapon::HandleFireType2() {
    // The common handling still runs, and first; the turn is added to it and doesn't replace it.
    ClawWeapon::HandleFireType2();
    FaceTarget();
}
