// What players have attached and thrown, by slot: who comes late must see it, and a grenade's effect ends even when its
// thrower doesn't see to it.
#include "player/replay_records.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "player/launches.h"
#include "protocol/items.h"
#include "protocol/throwing.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <map>

namespace {

// One throw. It begins with explosion at 0, gets its time from MarkThrowGrenadeExploded, and is
// dropped by ExpireThrowGrenadeRecords once its lifetime has passed.
struct ThrownGrenade {
    std::uint8_t thrower = kNoPlayer;
    std::uint16_t weaponId = kNoWeapon;
    float lifetime = 0;   ///< seconds from the explosion on, 0 for none
    float explosion = 0;  ///< of the round's clock, 0 before it
};

// Both maps have the player's slot as key and hold one entry for it at most: a new effect or throw
// takes the place of the last one.
std::map<int, GAMEPROTO_CS_ATTACH_FX_REQ> s_AttachedEffects;
std::map<int, ThrownGrenade> s_Grenades;

// Without a round manager the clock stands at 0, which in a grenade's record means that it hasn't
// exploded.
float GetRoundClock() { return g_pRoundMgr ? g_pRoundMgr->m_fRoundPlayTime : 0; }

}  // namespace

void StoreAttachFxRecord(int slot, const GAMEPROTO_CS_ATTACH_FX_REQ& request) {
    s_AttachedEffects.insert_or_assign(slot, request);
}
void RemoveAttachFxRecord(int slot) { s_AttachedEffects.erase(slot); }
void ClearAttachFxRecords() { s_AttachedEffects.clear(); }

void SendAttachFxListToPlayer(int slot) {
    const HCLIENT client = GetClientOf(g_pCharacterMgr->GetCharacter(slot));
    if (!client) return;
    for (const auto& [owner, effect] : s_AttachedEffects) {
        // The owner comes from the key under which the effect was stored, since the stored request
        // is only asked for the effect itself.
        GAMEPROTO_SC_ATTACH_FX_ACK notice{.m_nKind = effect.m_nKind,
                                          .m_nValue = effect.m_nValue,
                                          .m_nPlayer = static_cast<std::uint8_t>(owner),
                                          .m_nEffect = effect.m_nEffect,
                                          .m_Name = effect.m_Name};
        SendToClient(Pack(MSG_SC_ATTACH_FX_ACK, notice), client);
    }
}

void StoreThrowGrenadeRecord(int slot, const GAMEPROTO_SC_THROWGRENADE& grenade) {
    const WeaponBute* const weapon = GetWeaponBute(grenade.m_nWeaponId);
    // Replacing the whole record also sets explosion back to 0, so the time of an earlier grenade
    // can't end the new one. A weapon without a record gets lifetime 0, which means that there is
    // no effect to end.
    s_Grenades.insert_or_assign(slot, ThrownGrenade{.thrower = grenade.m_nPlayer,
                                                    .weaponId = grenade.m_nWeaponId,
                                                    .lifetime = weapon ? weapon->ThrowTime : 0});
}

void MarkThrowGrenadeExploded(int slot, const LTVector&) {
    // An explosion without a stored throw is ignored; it doesn't create a record.
    if (const auto grenade = s_Grenades.find(slot); grenade != s_Grenades.end())
        grenade->second.explosion = GetRoundClock();
}

void RemoveThrowGrenadeRecord(int slot) { s_Grenades.erase(slot); }
void ClearThrownGrenadeRecords() { s_Grenades.clear(); }

void ClearReplayRecords() {
    // Launches are kept elsewhere but have to go together with the two maps here.
    ClearLaunches();
    ClearAttachFxRecords();
    ClearThrownGrenadeRecords();
}

void ExpireThrowGrenadeRecords() {
    const float now = GetRoundClock();
    for (auto grenade = s_Grenades.begin(); grenade != s_Grenades.end();) {
        const auto& [thrower, weaponId, lifetime, explosion] = grenade->second;
        if (explosion == 0 || lifetime == 0) return;  // those behind it wait
        // An explosion at 95 with a lifetime of 18 is kept up to and including 113 and removed at
        // the first call after that.
        if (now <= explosion + lifetime) {
            ++grenade;
            continue;
        }
        // The names thrower and weaponId refer into the record itself, so the message has to be
        // packed before the erase below.
        SendToClient(
            Pack(MSG_SC_REMOVEGRENADE, GAMEPROTO_SC_REMOVEGRENADE{.m_nPlayer = thrower, .m_nWeaponId = weaponId}), {});
        // The erase hands back the next entry, which is why the loop has no step of its own.
        grenade = s_Grenades.erase(grenade);
    }
}
