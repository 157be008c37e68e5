/*
 * Remembers which grenades each player has thrown, so that a later event that knows only the kind
 * can be matched to the weapon. NoteGrenadeThrow adds to the slot's list, and TakeGrenadeThrow
 * removes the entry it answers with, so each throw is used once.
 */
#include "rules/grenade_throws.h"

#include "character/character.h"
#include "data/weapon_bute.h"
#include "shell/globals.h"

#include <boost/container/static_vector.hpp>

#include <algorithm>
#include <array>

namespace {

constexpr std::uint32_t kLongestFlight = 20000;  // ms

struct GrenadeThrow {
    HOBJECT thrower;
    int weaponId;
    std::uint32_t time;  ///< clock, ms
};
/// By slot, oldest first. Nobody has more in the air at once.
std::array<boost::container::static_vector<GrenadeThrow, 8>, kMaxPlayers> g_Throws;

bool IsOfKind(const GrenadeThrow& grenade, int kind) {
    const WeaponBute* const weapon = GetWeaponBute(grenade.weaponId);
    return weapon && weapon->SubType == kind;
}

}  // namespace

void NoteGrenadeThrow(const CCharacter& thrower, int weaponId) {
    if (!IsSlot(thrower.tCharacterIndex)) return;
    auto& throws = g_Throws[thrower.tCharacterIndex];
    // A full list gives up its oldest throw, as static_vector can't grow past 8.
    if (throws.size() == throws.capacity()) throws.erase(throws.begin());
    throws.push_back({thrower.m_hObject, weaponId, g_pServer->Milliseconds()});
}

const WeaponBute* TakeGrenadeThrow(const CCharacter& thrower, int kind) {
    if (!IsSlot(thrower.tCharacterIndex)) return nullptr;
    auto& throws = g_Throws[thrower.tCharacterIndex];
    const std::uint32_t now = g_pServer->Milliseconds();
    const auto isGone = [&](const GrenadeThrow& grenade) {
        // Drops throws of an earlier character in this slot as well as old ones. The unsigned
        // difference stays right when the clock wraps.
        return grenade.thrower != thrower.m_hObject || now - grenade.time > kLongestFlight;
    };
    throws.erase(std::remove_if(throws.begin(), throws.end(), isGone), throws.end());
    if (throws.empty()) return nullptr;
    auto taken = std::ranges::find_if(throws, [=](const GrenadeThrow& grenade) { return IsOfKind(grenade, kind); });
    // If no throw is of this kind, the oldest one is taken.
    if (taken == throws.end()) taken = throws.begin();
    const WeaponBute* const weapon = GetWeaponBute(taken->weaponId);
    throws.erase(taken);
    return weapon;
}
