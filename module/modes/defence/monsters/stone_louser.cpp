/*
 * Gives a monster its claw-style attacks, its script values and its own choice of targets. While
 * the controller is busy, it neither reports a target to attack nor accepts a new one.
 */
#include "modes/defence/monsters/stone_louser.h"

#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "shell/class_registration.h"
#include "shell/utils.h"

REGISTER_CLASS(StoneLouser);
REGISTER_CLASS(StoneLouserWeapon);

StoneLouserWeapon::StoneLouserWeapon()
    : ClawWeapon({.kind = "StoneLouser",
                  .attacks = {{"M-combo1", kAnimAttackStanding}, {"M-combo1_nano", kAnimAttack}},
                  .damageRange = 400}) {}

std::unique_ptr<AIObjectController> StoneLouser::CreateController() {
    return std::make_unique<StoneLouserController>(this);
}

void StoneLouser::LoadKindRecord() {
    Avenger::LoadKindRecord();
    ReadKindValues("StoneLouser");
    ReadScriptValues({{"StoneLouser_SearchCharacterRange", &m_fSearchRange, 30, kCentimetres}});
    ApplyGradeScale();
}

void StoneLouserController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.Search();
    tree.StrikeBack();
    tree.Jump();
    tree.WalkPath();
    tree.Fight(50, 50);
}

/// Of two players it also wants the one who has hurt it most.
bool StoneLouserController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    constexpr int kByDamage = 1;
    // The shared rule can refuse at once. What passes it is taken if the present target is no
    // player; between two players the damage decides. If A is the present one, B the other and the
    // pick is A, it stays with A.
    if (!CoreUntilPlayerComes(present, other, AI2ObjectController::CanChangeTarget(present, other))) return false;
    if (!present || !HasObjectKindFlags(kKindPlayer, present)) return true;
    const CCharacter* const worst = m_pOwnerEx->PickPlayerInfo(kByDamage);
    // Without a pick the answer is no, and the present player is kept.
    return worst && worst->m_hObject == other;
}

bool StoneLouserController::HasAttackTarget() {
    return !IsBusy() && m_hTarget && !HasObjectKindFlags(kKindCore, m_hTarget);
}

void StoneLouserController::SetTargetCharacter(CCharacter* character) {
    // A call that comes while it is busy is dropped, not kept for later.
    if (!IsBusy()) AI2ObjectController::SetTargetCharacter(character);
}
