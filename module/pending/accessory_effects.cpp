/*
 * Gives the accessory effects weak bodies that keep nothing and answer 0 or false, so callers see
 * characters without any effect. An ordinary definition of the same method replaces its weak one
 * when linking, with no clash of symbols.
 */
#include "character/accessory_effects.h"

[[gnu::weak]] void AccessoryEffects::Clear() {}
[[gnu::weak]] void AccessoryEffects::LoadSlot(int slot) {}
[[gnu::weak]] void AccessoryEffects::AddValue(int slot, int effect, int value) {}
// Stays 0 even after AddValue for the same slot and effect.
[[gnu::weak]] int AccessoryEffects::GetValue(int slot, int effect) const { return 0; }
[[gnu::weak]] int AccessoryEffects::GetValueByHandle(HOBJECT character, int effect) const { return 0; }
[[gnu::weak]] bool AccessoryEffects::HasMainFunction(int slot, int kind) const { return false; }
[[gnu::weak]] bool AccessoryEffects::IsCountedWeapon(HOBJECT attacker, std::uint16_t weaponId) const { return false; }
[[gnu::weak]] void AccessoryEffects::NotifyMainFunction2(int slot) {}
[[gnu::weak]] void AccessoryEffects::OnHit(HOBJECT victim, HOBJECT attacker, int damageTaken, const DamageStruct& hit) {
}
[[gnu::weak]] void AccessoryEffects::OnKill(HOBJECT victim, HOBJECT attacker, int damageTaken,
                                            const DamageStruct& hit) {}
