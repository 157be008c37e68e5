// What the missions with weapons and orders need of their players.
#pragma once

#include "data/weapon_bute.h"
#include "modes/kings/cards/mission_card.h"
#include "modes/kings/player.h"

#include <cstdint>
#include <vector>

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

std::vector<GamePlayer_KingsMode*> GetKingsPlayers();        ///< all people, whatever their role
std::vector<GamePlayer_KingsMode*> GetMissionPlayers();      ///< the commander and his followers among them
GamePlayer_KingsMode* FindMissionPlayer(HCLIENT client);     ///< the same for one; null for anybody else
GamePlayer_KingsMode* FindCommandingPlayer(HCLIENT client);  ///< null for anybody else

/// The commander, and somebody else is the victim.
bool IsHitByCommander(const CCharacter* victim, HOBJECT attacker);
/// In his name; nobody is hurt when there is no commander.
void HurtAllNear(const LTVector& center, float radius, const DamageStruct& hit, const std::vector<CCharacter*>& whom);

void TakeNewWeaponInHand(GamePlayer_KingsMode& player, int slot);       ///< and tells him
void SetAmmo(const GamePlayer_KingsMode& player, int slot, int shots);  ///< in the magazine, and nothing beside it
