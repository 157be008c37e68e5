/*
 * Builds a runner whose pace hangs on hits: OnHit starts the burst, and OnUpdate applies it after
 * the common update.
 */
#include "modes/defence/monsters/sprinter.h"

#include "modes/defence/monsters/common/tree.h"
#include "shell/class_registration.h"

REGISTER_CLASS(Sprinter);
REGISTER_CLASS(SprinterWeapon);

SprinterWeapon::SprinterWeapon()
    : ClawWeapon({.kind = "Sprinter",
                  .attacks = {{.animation = "M-combo1_nano", .shown = kAnimAttack, .strikeDelay = 0},
                              {.animation = "M-combo2_nano", .shown = kAnimAttack2, .strikeDelay = 0}}}) {}

std::unique_ptr<AIObjectController> Sprinter::CreateController() { return std::make_unique<SprinterController>(this); }

void Sprinter::LoadKindRecord() {
    WithLife::LoadKindRecord();
    ReadKindValues("Sprinter");
    m_Burst.ReadTuning("Sprinter");
    ApplyGradeScale();
}

void Sprinter::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    // Called in each update, not just after a hit; OnHit itself changes no speed here.
    m_Burst.Apply(*this);
}

// Neither argument counts: a hit starts the burst however small it is, and whether it was taken or
// not.
void Sprinter::OnHit(const DamageStruct&, bool) { m_Burst.Start(); }

/// Its claws are for a target that somebody else gives it.
void SprinterController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.Search();
    tree.WalkPath();
    tree.Jump();
    // Two equal numbers, as the weapon above has two attacks.
    tree.Fight(50, 50);
}
