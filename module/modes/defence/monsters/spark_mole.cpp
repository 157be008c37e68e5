/*
 * Sets up a claw monster: the table of its two attacks, the script values it loads, and a target
 * rule that its controller lays over the hunter's.
 */
#include "modes/defence/monsters/spark_mole.h"

#include "modes/defence/monsters/common/targets.h"
#include "shell/class_registration.h"

REGISTER_CLASS(SparkMole);
REGISTER_CLASS(SparkMoleWeapon);

SparkMoleWeapon::SparkMoleWeapon()
    : ClawWeapon(
          {.kind = "SparkMole", .attacks = {{"M-combo1", kAnimAttackStanding}, {"M-combo1_nano", kAnimAttack}}}) {}

std::unique_ptr<AIObjectController> SparkMole::CreateController() {
    return std::make_unique<SparkMoleController>(this);
}

void SparkMole::LoadKindRecord() {
    // The common record comes first, this kind's own values go over it, and the grade scale waits
    // until all are read.
    Avenger::LoadKindRecord();
    ReadKindValues("SparkMole");
    ReadScriptValues({{"SparkMole_SearchCharacterRange", &m_fSearchRange, 0, kCentimetres}});
    ApplyGradeScale();
}

bool SparkMoleController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    // The hunter's answer is an argument, so it is worked out even where the rule for players and
    // core overrules it.
    return PlayersThenCoreForGood(present, other, HunterController::CanChangeTarget(present, other));
}
