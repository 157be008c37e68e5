#include "modes/defence/weapon.h"

#include "ai/scripted/inventory.h"
#include "ai/scripted/server_object_ex.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"

#include <algorithm>

AI2Weapon::AI2Weapon() = default;

void AI2Weapon::SetAttackCount(int count) {
    const auto size = static_cast<std::size_t>(count);
    m_FireInterval.resize(size);
    m_FireType.resize(size);
    m_FireModeAnimName.resize(size);
    m_FireAnimIndex.resize(size);
    m_FireDamageAmount.resize(size);
    m_FireDamageType.resize(size);
    m_FireRange.resize(size);
    m_StrikeDelay.resize(size);
}

void AI2Weapon::OnAddedToInventory() {
    LoadTuning();
    m_BaseInterval = m_FireInterval;
    m_BaseStrikeDelay = m_StrikeDelay;
}

void AI2Weapon::RestoreBaseTiming() {
    m_FireInterval = m_BaseInterval;
    m_StrikeDelay = m_BaseStrikeDelay;
}

// --- When it attacks

void AI2Weapon::Equip() {
    AIWeapon::Equip();
    m_nNextAttack = g_pServer->Milliseconds();
}

void AI2Weapon::Stop() {
    AIWeapon::Stop();
    m_nNextAttack = g_pServer->Milliseconds();
}

bool AI2Weapon::IsTimerRunning(const char* name) const { return m_pInventory && m_pInventory->IsTimerRunning(name); }
bool AI2Weapon::IsStriking() const { return IsTimerRunning(kSwingTimer); }

bool AI2Weapon::IsAttacking() const {
    return IsStriking() || (m_bAttacking && static_cast<std::int32_t>(m_nNextAttack - g_pServer->Milliseconds()) > 0);
}

/// Monsters think a few times a second only. Who attacks without a pause keeps to the interval all the same.
void AI2Weapon::StartAttack(int attack) {
    constexpr std::int32_t kPause = 500;  // ms
    const std::uint32_t now = g_pServer->Milliseconds();
    const auto late = static_cast<std::int32_t>(now - m_nNextAttack);
    if (late < 0 || IsAttacking() || !CanAttack(attack)) return;
    m_pInventory->Update(0);  // timers that are over go now, or they would take the new blow along
    m_nAttackIndex = attack;
    Fire();
    m_nNextAttack = (late < kPause ? m_nNextAttack : now) + ToMilliseconds(GetFireInterval(attack));
}

/// Ended timers go now: who has stopped may walk and die at once.
void AI2Weapon::StopAttack(int attack) {
    AIWeapon::StopAttack(attack);
    m_pInventory->Update(0);
}

// --- Its blows

void AI2Weapon::StartSwing(bool firstDelay) {
    if (!m_pInventory || m_pInventory->IsTimerRunning(kSwingTimer)) return;
    const auto attack = static_cast<std::size_t>(firstDelay ? 0 : GetAttackIndex());
    m_pInventory->SetTimer(attack < m_StrikeDelay.size() ? m_StrikeDelay[attack] : 1, false, kSwingTimer);
}

void AI2Weapon::Swing(int damageType) {
    if (!FaceTarget()) return;
    const HOBJECT target = m_pOwner->GetTargetHandle();
    if (HorizontalDistanceSqr(m_pOwner->GetTargetPosition(), m_pOwner->GetPosition()) < m_fDamageRange * m_fDamageRange)
        DealDamage(target, damageType, static_cast<float>(GetBlowDamage(target)), false);
}
