/*
 * Carries a monster through its life in the level. Reset and OnSpawn clear what the last life has
 * left, CallScriptRespawn lets the script set this life's values, and ApplyTuning then converts
 * the radius. The overrides for movement, attacks and damage run the base's version first and add
 * a small rule of their own. CreateController makes the AI3ObjectController that SetAgroType later
 * writes to.
 */
#include "modes/ai3/server_object.h"

#include "ai/inventory.h"
#include "ai/weapon.h"
#include "modes/ai3/controller.h"
#include "protocol/monster_notices.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(AI3ServerObject);

AI3ServerObject::AI3ServerObject() {
    m_strTypeName = "AI3ServerObject";
    m_bFlatFacing = true;
}

std::unique_ptr<AIObjectController> AI3ServerObject::CreateController() {
    return std::make_unique<AI3ObjectController>(this);
}

// Null when there is no controller or it is of another kind, so callers have to check.
AI3ObjectController* AI3ServerObject::GetAI3Controller() const {
    return dynamic_cast<AI3ObjectController*>(m_pController.get());
}

// --- From the pool into the level

void AI3ServerObject::Reset() {
    WithLife::Reset();
    m_bFlatFacing = true;
}

void AI3ServerObject::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    WithLife::OnSpawn(position, rotation, value);
    ResetStuckCountdown();
    // Taken after the base's OnSpawn, together with the fresh countdown, so that the stuck check
    // doesn't compare with a place from the last life.
    m_vStuckCheckPosition = GetPosition();
    m_bHoldPosition = false;
    m_bFlatFacing = true;
    m_bGroggy = m_bSummoned = false;
}

/// What the scripts of this life don't set doesn't stay from the last one.
void AI3ServerObject::CallScriptRespawn() {
    constexpr float kUsualRadius = 0.6f;  // m
    // The defaults go in before the script runs, so that it only has to set what differs.
    m_fBodyRadius = kUsualRadius;
    m_fSearchRange = m_fSearchRangeMin = m_fSearchRangeAngle = 0;
    m_fStuckLifeTime = m_fUsualStuckLifeTime;
    // Has to come before the script's Respawn, or it would throw out what that puts in.
    m_pInventory->Clear();
    CallScriptMemberFunction(m_strScriptClass, "Respawn", *this);
    // Has to follow the script, whose radius is still in metres like the default of 0.6.
    ApplyTuning();
    m_pInventory->InitScripts();
}

void AI3ServerObject::ApplyTuning() {
    WithLife::ApplyTuning();
    // Each call multiplies again, so the radius must be set afresh before it, as CallScriptRespawn
    // does.
    m_fBodyRadius *= kCentimetres;
}

void AI3ServerObject::SetAgroType(int first, int later, bool searchWithTarget) {
    AI3ObjectController* const controller = GetAI3Controller();
    if (!controller) return;  // a script has made it: it is no monster of the match
    controller->m_nFirstAgroType = first;
    controller->m_nAgroType = later;
    controller->m_bReSearchWithTarget = searchWithTarget;
}

// The first value for a name stays: after 1, a second call with 2 for the same name leaves 1.
void AI3ServerObject::SetNamedValue(const std::string& name, int value) { m_NamedValues.emplace(name, value); }

// An unknown name gives 0, so it can't be told from a stored 0.
int AI3ServerObject::GetNamedValue(const std::string& name) {
    const auto found = m_NamedValues.find(name);
    return found != m_NamedValues.end() ? found->second : 0;
}

// --- Its life there

void AI3ServerObject::Update() { WithLife::Update(); }

void AI3ServerObject::SetVelocityToward(const LTVector& point, float speed) {
    WithLife::SetVelocityToward(point, speed);
    // A zero velocity has no direction to normalize, so the monster then keeps its facing.
    if (m_vVelocity != LTVector{} && m_bFaceMoveDirection) SetFacing(Normalized(m_vVelocity));
}

// The minimum is a floor: a range of 5 with a minimum of 8 gives 8.
float AI3ServerObject::GetSearchRange() const { return std::max(m_fSearchRange, m_fSearchRangeMin); }

void AI3ServerObject::SetCurrentWeapon(AIWeapon* weapon) { WithLife::SetCurrentWeapon(weapon); }

// The bonus goes to the weapon held now; with none in hand the call does nothing.
void AI3ServerObject::SetWeaponBonusDamage(int damage) {
    if (AIWeapon* const weapon = GetCurrentWeapon()) weapon->SetDamageBonus(damage);
}

void AI3ServerObject::DelayedAttack(AIWeapon* weapon) {
    // The attack may end this life, and then the countdown must be left alone; it starts again
    // only if the same life goes on.
    const SameLife sameLife(*this);
    WithLife::DelayedAttack(weapon);
    if (sameLife) ResetStuckCountdown();
}

// --- Hits and death

bool AI3ServerObject::ApplyDamage(HOBJECT attacker, DamageStruct& hit) { return WithLife::ApplyDamage(attacker, hit); }

void AI3ServerObject::ScaleDamage(int& damage) {
    WithLife::ScaleDamage(damage);
    // After the base's scaling a hit still counts for at least 1: a result of 0 or below becomes
    // 1.
    damage = std::max(damage, 1);
}

void AI3ServerObject::OnDeath(CCharacter* killer, const DeathBlow& blow) { WithLife::OnDeath(killer, blow); }

// --- What the clients hear

void AI3ServerObject::SyncToClient(HCLIENT client) { WithLife::SyncToClient(client); }

void AI3ServerObject::SendRespawnData() {}
