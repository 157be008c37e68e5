// A bot's shots, blows and grenades, and its weapons.
#include "bots/animation.h"
#include "bots/bot.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"

void AIServerObject_Bot::StartBurst(int shots) {}
bool AIServerObject_Bot::FireAt(HOBJECT target) { return false; }
bool AIServerObject_Bot::StartMeleeAttack(HOBJECT target, bool isFar) { return false; }
void AIServerObject_Bot::MeleeHit(int attackKind) {}
bool AIServerObject_Bot::ThrowGrenade() { return false; }
void AIServerObject_Bot::StartWeaponChange(int slot) {}

bool AIServerObject_Bot::CanAct() const {
    return !m_Fight.m_ReloadTimer.IsRunning() && !m_Fight.m_WeaponTimer.IsRunning() &&
           !(GetAnimation() && GetAnimation()->IsBusy());
}

bool AIServerObject_Bot::HasAmmoInSlot(int slot) const {
    const CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot));
    return weapon && weapon->HasAmmoForShot();
}

bool AIServerObject_Bot::HasThrowable() const {
    return HasAmmoInSlot(kTargetSlotThrowable1) || HasAmmoInSlot(kTargetSlotThrowable2) ||
           HasAmmoInSlot(kTargetSlotThrowable3);
}

bool AIServerObject_Bot::IsHoldingThrowable() const {
    return HasThrowable() &&
           IsOneOf(GetWeaponSlotClass(), kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3);
}

void AIServerObject_Bot::SetReloadTime(int milliseconds) {
    m_Fight.m_ReloadTimer = {};
    m_Fight.m_ReloadTimer.Start(static_cast<std::uint32_t>(milliseconds));
}

void AIServerObject_Bot::UpdateFight() {}
