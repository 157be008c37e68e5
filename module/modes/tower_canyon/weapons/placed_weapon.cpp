/*
 * Lets a placed weapon fight while clients know its object, tells the rule when the weapon is
 * asked to go, and works out what a blast does at a distance.
 */
#include "modes/tower_canyon/weapons/placed_weapon.h"

#include "protocol/object_messages.h"
#include "shell/globals.h"

#include <algorithm>

void AI3PlacedWeapon::SetRemoveRequested(bool requested) {
    if (requested) TellRule(Pack(kNoticePlacedWeaponHidden), m_hObject);
    CAI2DefenceWeapon::SetRemoveRequested(requested);
}

void AI3PlacedWeapon::OnAllObjectsCreated() {
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindPlacedWeapon, kKindPlacedWeapon);
    CAI2DefenceWeapon::OnAllObjectsCreated();
}

void AI3PlacedWeapon::OnUpdate() {
    if (g_pServer->IsReadyOnClients(m_hObject)) Fight(g_pServer->FrameTime(m_hObject));
    // Fight may have asked for the removal just now, and then the base has nothing more to update.
    if (!m_bRemoveRequested) CAI2DefenceWeapon::OnUpdate();
}

float GetBlastDamage(float damage, float radius, float distance) {
    constexpr float kLeastShare = 0.1f;
    // With damage 100 and radius 200, a distance of 150 leaves a share of 0.25, so 25. A radius of
    // 0 skips the division and gives the full damage.
    const float share = radius > 0 ? std::clamp(1 - distance / radius, kLeastShare, 1.0f) : 1;
    return damage * share >= 1 ? damage * share : 0;
}
