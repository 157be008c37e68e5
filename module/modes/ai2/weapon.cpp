/*
 * Splits an attack into its start and its blow: StartSwing sets a timer in the owner's inventory,
 * and Swing deals the damage once that has run out. The tuned intervals and delays are kept as a
 * base to which each life returns.
 */
#include "modes/ai2/weapon.h"

#include "ai/inventory.h"
#include "ai/server_object_ex.h"
#include "shell/math.h"

#include <algorithm>

AI2Weapon::AI2Weapon() = default;

// All lists grow or shrink together, since one attack index is used for all of them.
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
    // Copied after LoadTuning, or the base would hold untuned times.
    m_BaseInterval = m_FireInterval;
    m_BaseStrikeDelay = m_StrikeDelay;
}

void AI2Weapon::RestoreBaseTiming() {
    m_FireInterval = m_BaseInterval;
    m_StrikeDelay = m_BaseStrikeDelay;
}

void AI2Weapon::StartSwing(bool firstDelay) {
    // A blow already on its way is neither restarted nor doubled.
    if (!m_pInventory || m_pInventory->IsTimerRunning(kSwingTimer)) return;
    const auto attack = static_cast<std::size_t>(firstDelay ? 0 : GetAttackIndex());
    // An attack index beyond the list waits 1 second.
    m_pInventory->SetTimer(attack < m_StrikeDelay.size() ? m_StrikeDelay[attack] : 1, false, kSwingTimer);
}

void AI2Weapon::Swing(int damageType) {
    if (!FaceTarget()) return;
    const HOBJECT target = m_pOwner->GetTargetHandle();
    // Checked when the blow lands, so a target can still step out of reach. Height is ignored, and
    // squares spare the root.
    if (HorizontalDistanceSqr(m_pOwner->GetTargetPosition(), m_pOwner->GetPosition()) < m_fDamageRange * m_fDamageRange)
        DealDamage(target, damageType, static_cast<float>(GetBlowDamage(target)), false);
}
