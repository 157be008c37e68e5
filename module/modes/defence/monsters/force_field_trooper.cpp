/*
 * Adds two skills to a trooper, a dash that multiplies its speed and a force field that divides
 * the damage it takes. Each update tries or advances first the dash, then the field. The dash has
 * one timer; the field goes through three in turn: charge, field and reload. Both skills ask
 * IsFree before they begin, and clients are told of each start and end.
 */
#include "modes/defence/monsters/force_field_trooper.h"

#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/defence/monsters/common/ship_landing.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

struct ForceFieldTrooperWeapon : TrooperWeapon {
    ForceFieldTrooperWeapon() : TrooperWeapon("ForceFieldTrooper") {}
};
REGISTER_CLASS(ForceFieldTrooper);
REGISTER_CLASS(ForceFieldTrooperWeapon);

namespace {

constexpr int kFieldCharges = 0, kFieldIsUp = 1;  // what clients hear with the skill

// With 20 percent, a random 0.15 gives 15 and succeeds, while 0.3 gives 30 and fails.
bool Draw(float percent) { return GetRandomClosed() * 100 <= percent; }

}  // namespace

std::unique_ptr<AIObjectController> ForceFieldTrooper::CreateController() {
    return std::make_unique<TrooperController>(this, "ForceFieldTrooper");
}

void ForceFieldTrooper::LoadKindRecord() {
    WithLife::LoadKindRecord();
    const std::string field = "ForceFieldTrooper_ForceFieldSkill", dash = "ForceFieldTrooper_DashSkill";
    ReadScriptValues({{field + "Rate", &m_fFieldRate, 20},
                      {field + "DefenceRatio", &m_fDefenceRatio, 3},
                      {field + "ActiveTime", &m_fFieldTime, 5},
                      {field + "ReloadTime", &m_fReloadTime, 10},
                      {dash + "Rate", &m_fDashRate, 20},
                      {dash + "SpeedRatio", &m_fDashSpeedRatio, 2},
                      {dash + "TargetMinimumRange", &m_fDashMinimumRange, 500, kCentimetres},
                      {dash + "TargetMaximumRange", &m_fDashMaximumRange, 1000, kCentimetres},
                      {dash + "TargetFireRange", &m_fDashFireRange, 300, kCentimetres},
                      {dash + "ActiveTime", &m_fDashTime, 3}});
    ApplyGradeScale();
}

void ForceFieldTrooper::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    if (!m_bAlive) return;
    UpdateDash();
    UpdateField();
}

bool ForceFieldTrooper::IsFree() {
    const AI2ObjectController* const controller = GetAI2Controller();
    // A missing controller doesn't count as busy. A running dash isn't asked about, so a field may
    // begin during one.
    return !m_Charge.IsRunning() && !IsAttacking() && !(controller && controller->IsBusy());
}

// --- The dash

float ForceFieldTrooper::GetMoveSpeed() {
    // The factor is applied on the way out and m_fMoveSpeed stays untouched, so there is nothing
    // to restore after the dash.
    return WithLife::GetMoveSpeed() * (m_Dash.IsRunning() ? m_fDashSpeedRatio : 1);
}

bool ForceFieldTrooper::CanDash() {
    if (!m_hTarget || !g_pServer->ObjectOf(m_hTarget) || !IsFree()) return false;
    const float distance = VectorDistance(GetPosition(), GetTargetPosition());
    // The draw comes last and is made on each update within range, so the rate isn't per second:
    // at 20 percent, about 49 percent of dashes have begun after three updates.
    return distance >= m_fDashMinimumRange && distance <= m_fDashMaximumRange && Draw(m_fDashRate);
}

void ForceFieldTrooper::StartDash() {
    StartSeconds(m_Dash, m_fDashTime);
    SendSkillStart(*this, kTrooperDash, 0);
    Halt(*this);
}

void ForceFieldTrooper::UpdateDash() {
    if (!m_Dash.IsRunning()) {
        if (CanDash()) StartDash();
        return;
    }
    // A target that is gone counts as reached, which also keeps its position from being used.
    const bool hasArrived =
        !g_pServer->ObjectOf(m_hTarget) || VectorDistance(GetPosition(), GetTargetPosition()) < m_fDashFireRange;
    if (!HasJustEnded(m_Dash) && !hasArrived) return;
    // Needed when it arrives early, as the timer would otherwise run on and keep the speed up.
    m_Dash = {};
    SendSkillEnd(*this, kTrooperDash);
}

// --- The field

bool ForceFieldTrooper::CanRaiseField() {
    return !m_Field.IsRunning() && !m_Reload.IsRunning() && HasLanded() && IsFree() && Draw(m_fFieldRate);
}

void ForceFieldTrooper::UpdateField() {
    constexpr std::uint32_t kChargeTime = 2000;  // ms
    // The answer isn't used. The call lets a finished reload stop counting as running, which
    // CanRaiseField waits for.
    HasJustEnded(m_Reload);
    if (HasJustEnded(m_Field)) return EndField();
    if (CanRaiseField()) {
        m_Charge.Start(kChargeTime);
        SendSkillStart(*this, kTrooperForceField, kFieldCharges);
    }
    if (!m_Charge.IsRunning()) return;
    // Repeated on each update of the 2 seconds of charging, so that it doesn't walk off before the
    // field is up.
    Halt(*this);
    if (!HasJustEnded(m_Charge)) return;
    StartSeconds(m_Field, m_fFieldTime);
    SendSkillStart(*this, kTrooperForceField, kFieldIsUp);
}

void ForceFieldTrooper::EndField() {
    // Clears the charge as well, because lightning can end the skill before the field is up. The
    // full reload follows in that case too.
    m_Charge = m_Field = {};
    StartSeconds(m_Reload, m_fReloadTime);
    SendSkillEnd(*this, kTrooperForceField);
}

/// A ratio that divides nothing protects from nothing.
bool ForceFieldTrooper::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // With a ratio of 3, a hit of 90 becomes 30. The check for more than 0 also prevents a
    // division by zero.
    if (m_Field.IsRunning() && m_fDefenceRatio > 0 && !IsItsEnd(hit)) hit.m_fDamageAmount /= m_fDefenceRatio;
    return WithLife::ApplyDamage(attacker, hit);
}

void ForceFieldTrooper::OnHit(const DamageStruct& hit, bool isTaken) {
    // Lightning breaks the field or its charge even if the hit wasn't taken, since isTaken isn't
    // asked.
    if (hit.m_eDamageType == kDamageLightning && (m_Field.IsRunning() || m_Charge.IsRunning())) EndField();
    WithLife::OnHit(hit, isTaken);
}
