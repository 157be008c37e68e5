// Weapons whose hits land some time after the shot, and whose scripts say what they are like.

#include "ai/scripted/inventory.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/weapon.h"
#include "character/damage_types.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"

namespace {

constexpr std::string_view kDelayTimer = "DelayedAttack";

}  // namespace

AIWeaponEx::AIWeaponEx() { m_FireDamageType.assign(2, kDamageMelee); }
AIWeaponEx::~AIWeaponEx() = default;

void AIWeaponEx::InitScript() { CallScriptMemberFunction(m_strScriptClass, "Init", *this); }

bool AIWeaponEx::GetScriptFloat(std::string_view name, float& out) const {
    return GetScriptClassFloat(m_strScriptClass, name, out);
}

/// The weapons of a monster share its timers: the hit is always that of the one in use.
void AIWeaponEx::Equip() {
    AIWeapon::Equip();
    m_pInventory->BindTimerCallback(kDelayTimer, [this] { m_pOwner->DelayedAttack(this); });
}

float AIWeaponEx::GetFireInterval(int attack) const { return AIWeapon::GetFireInterval(attack) * m_fFireRate; }

void AIWeaponEx::HandleFireType0() {
    FaceTarget();
    m_pInventory->SetTimer(GetCurrentFireAttackDelay(), false, kDelayTimer);
}

void AIWeaponEx::HandleFireType2() {
    if (m_pInventory->IsTimerRunning(kDelayTimer)) return;
    FaceTarget();
    m_pInventory->SetTimer(GetCurrentFireAttackDelay(), false, kDelayTimer);
}

bool AIWeaponEx::DealDelayedDamage() {
    const HOBJECT target = m_pOwner->GetTargetHandle();
    LTVector position;
    if (!g_pServer->GetPosition(target, position)) return false;
    const float range = GetDamageRange(m_nAttackIndex);
    if (HorizontalDistanceSqr(position, m_pOwner->GetPosition()) > range * range) return false;
    DealDamage(target, GetDamageType(m_nAttackIndex), static_cast<float>(GetAttackDamage(m_nAttackIndex)), false);
    return true;
}
