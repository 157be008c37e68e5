/*
 * Controller for the canyon's monsters that mostly passes its calls on to the base. Its own part
 * is that it accepts targets that aren't alive, rests while its owner is dead and restarts the
 * stuck countdown at each change of state. Attack ranges go through GetTargetRadius.
 */
#include "modes/ai3/canyon/object_controller.h"

#include "modes/ai3/defense_core.h"
#include "modes/ai3/server_object.h"
#include "modes/aimode/ride_tower.h"

AI3DezivIdovur_ObjectController::AI3DezivIdovur_ObjectController(AI3ServerObject* owner) : WithLife(owner) {
    m_bRequireLiveTarget = false;
}

void AI3DezivIdovur_ObjectController::Update() { WithLife::Update(); }

void AI3DezivIdovur_ObjectController::Update(float seconds) {
    // Calls the state machine directly, so the timed updates of the classes between are not run. A
    // dead owner's state stays frozen.
    if (m_pOwnerEx->IsAlive()) FSM::Update(seconds);
}

void AI3DezivIdovur_ObjectController::Reset() { WithLife::Reset(); }

void AI3DezivIdovur_ObjectController::OnStateChanged(int index) {
    WithLife::OnStateChanged(index);
    // Time spent stuck in the former state doesn't count against the new one.
    Monster().ResetStuckCountdown();
}

bool AI3DezivIdovur_ObjectController::CheckSequenceStep(AIWeapon* weapon) {
    return WithLife::CheckSequenceStep(weapon);
}

float AI3DezivIdovur_ObjectController::GetAttackRange(int attack) const {
    // The radius is 0 here, so a base range of 200 stays 200. GetCurrentAttackRange adds it the
    // same way, which keeps both ranges comparable.
    return WithLife::GetAttackRange(attack) + GetTargetRadius();
}

float AI3DezivIdovur_ObjectController::GetCurrentAttackRange() const {
    return WithLife::GetCurrentAttackRange() + GetTargetRadius();
}

void AI3DezivIdovur_ObjectController::OnDamaged(HOBJECT attacker, const DamageStruct* hit) {
    WithLife::OnDamaged(attacker, hit);
}

void AI3DezivIdovur_ObjectController::UpdateTarget(bool dropInvalid) { WithLife::UpdateTarget(dropInvalid); }

bool AI3DezivIdovur_ObjectController::MayStopAtTarget() { return true; }

bool AI3DezivIdovur_ObjectController::TryWarp() { return false; }
void AI3DezivIdovur_ObjectController::CheckLandingDone() {}
AI3DefenseCore* AI3DezivIdovur_ObjectController::GetTargetCore() const { return nullptr; }
AIRideTower* AI3DezivIdovur_ObjectController::GetTargetRideTower() const { return nullptr; }
float AI3DezivIdovur_ObjectController::GetTargetRadius() const { return 0; }
void AI3DezivIdovur_ObjectController::DamageAllInRadius(AI3ServerObject&, float, float) {}
