// What the missions with weapons and orders need of their players.
#pragma once

#include "modes/kings/cards/loadouts.h"
#include "modes/kings/player.h"

#include <cstdint>
#include <vector>

std::vector<GamePlayer_KingsMode*> GetMissionPlayers();  ///< the commander and his followers, without computer players
void SendToMissionPlayers(const MessageWriter& message);
GamePlayer_KingsMode* FindMissionPlayer(HCLIENT client);     ///< the same for one; null for anybody else
GamePlayer_KingsMode* FindCommandingPlayer(HCLIENT client);  ///< null for anybody else

/// The commander, and somebody else is the victim.
bool IsHitByCommander(const CCharacter* victim, HOBJECT attacker);
/// In his name; nobody is hurt when there is no commander.
void HurtAllNear(const LTVector& center, float radius, const DamageStruct& hit, const std::vector<CCharacter*>& whom);

void TakeNewWeaponInHand(GamePlayer_KingsMode& player, int slot);       ///< and tells him
void SetAmmo(const GamePlayer_KingsMode& player, int slot, int shots);  ///< in the magazine, and nothing beside it
