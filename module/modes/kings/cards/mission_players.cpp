/*
 * Picks out the people who take part in a mission and acts on them. The role decides who counts,
 * so a follower who has been judged drops out of the lists and lookups. The lookups by client
 * build on each other, from any participant to the commander alone. Damage to an area is dealt in
 * the commander's name, and the weapon helpers change what a player holds and has loaded.
 */
#include "modes/kings/cards/mission_players.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "equipment/weapon.h"
#include "shell/globals.h"
#include "shell/senders.h"

std::vector<GamePlayer_KingsMode*> GetMissionPlayers() {
    std::vector<GamePlayer_KingsMode*> players = GetKingsPlayers();
    std::erase_if(players, [](const GamePlayer_KingsMode* player) {
        return !IsOneOf(player->m_nRole, kKingsCommander, kKingsFollower);
    });
    return players;
}

void SendToMissionPlayers(const MessageWriter& message) {
    for (const GamePlayer_KingsMode* const player : GetMissionPlayers()) SendToClient(message, player->m_hClient);
}

GamePlayer_KingsMode* FindMissionPlayer(HCLIENT client) {
    GamePlayer_KingsMode* const player = FindKingsPlayer(g_pCharacterMgr->GetCharacterByClient(client));
    return player && IsOneOf(player->m_nRole, kKingsCommander, kKingsFollower) ? player : nullptr;
}

GamePlayer_KingsMode* FindCommandingPlayer(HCLIENT client) {
    GamePlayer_KingsMode* const player = FindMissionPlayer(client);
    return player && player->m_nRole == kKingsCommander ? player : nullptr;
}

bool IsHitByCommander(const CCharacter* victim, HOBJECT attacker) {
    const CCharacter* const commander = FindCharacterById(attacker);
    // The second condition leaves out a commander who hits himself.
    return GetKingsRole(commander) == kKingsCommander && victim != commander;
}

void HurtAllNear(const LTVector& center, float radius, const DamageStruct& hit, const std::vector<CCharacter*>& whom) {
    const CCharacter* const commander = FindKingsCommander();
    if (!commander) return;
    const HOBJECT attacker = commander->m_hObject;
    std::vector<HOBJECT> victims;  // a death can move and remove others
    // Distance is measured to each character's position, and one exactly at the radius is spared.
    for (CCharacter* const character : whom)
        if (VectorDistance(character->GetPosition(), center) < radius) victims.push_back(character->m_hObject);
    for (const HOBJECT victim : victims) hit.Send(attacker, victim);
}

void TakeNewWeaponInHand(GamePlayer_KingsMode& player, int slot) {
    player.SetCurrentWeapon(slot, {.m_bHideOld = true});
    player.TellWeapons();
    HackAnim::SetFireBanTime(&player, 0, 0);
}

void SetAmmo(const GamePlayer_KingsMode& player, int slot, int shots) {
    CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    if (!weapon) return;
    // The clip counts ammunition, not shots: 3 shots of a weapon that uses 2 for each make a clip
    // of 6.
    weapon->m_nClip = static_cast<std::int16_t>(shots * weapon->GetAmmoPerShot());
    weapon->m_nReserve = 0;
}
