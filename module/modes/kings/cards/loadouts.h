// What mission cards put into their players' hands.
#pragma once

#include "data/weapon_bute.h"
#include "modes/kings/cards/mission_card.h"

#include <cstdint>

// Weapons that several kinds give, by id.
inline constexpr std::uint16_t kMissionGrenade = 1537;
inline constexpr std::uint16_t kMissionCharge = 1538;
inline constexpr std::uint16_t kMissionRifle = 1609;

/// Whether the server's weapons have the charge, made for the slot of its own.
inline bool HasMissionCharge() {
    const WeaponBute* const weapon = GetWeaponBute(kMissionCharge);
    return weapon && weapon->TargetSlot == kTargetSlotThrowableC4;
}

inline constexpr CardLoadout kNoGrenades{
    .m_nItems = {CardLoadout::kKeep, CardLoadout::kKeep, CardLoadout::kKeep, CardLoadout::kEmpty, CardLoadout::kEmpty,
                 CardLoadout::kEmpty, CardLoadout::kKeep, CardLoadout::kKeep},
    .m_nWeaponSlot = kTargetSlotPrimary,
    .m_bKnife = true};
inline constexpr CardLoadout kOnlyBlade{
    .m_nItems = {CardLoadout::kEmpty, CardLoadout::kEmpty, CardLoadout::kKeep, CardLoadout::kEmpty, CardLoadout::kEmpty,
                 CardLoadout::kEmpty, CardLoadout::kKeep, CardLoadout::kKeep},
    .m_nWeaponSlot = kTargetSlotMelee};
/// A gun, and beside it nothing but the blade.
constexpr CardLoadout MakeGunLoadout(std::uint16_t gun, std::uint16_t second = CardLoadout::kEmpty) {
    CardLoadout loadout = kOnlyBlade;
    loadout.m_nItems[kTargetSlotPrimary] = gun;
    loadout.m_nItems[kTargetSlotSecondary] = second;
    loadout.m_nWeaponSlot = kTargetSlotPrimary;
    return loadout;
}
