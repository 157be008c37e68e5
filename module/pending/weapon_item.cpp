/*
 * Weakly defines a weapon item that nobody can pick up, by touch or otherwise.
 */
#include "equipment/weapon_item.h"

// Engine messages still reach the base class, whose result is returned.
[[gnu::weak]] std::uint32_t CWeaponItem::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] bool CWeaponItem::TouchNotify(HOBJECT toucher) { return false; }
[[gnu::weak]] bool CWeaponItem::TryPickUp(HOBJECT toucher) { return false; }
[[gnu::weak]] bool CWeaponItem::TryPickUpCaptain(HOBJECT toucher) { return false; }
