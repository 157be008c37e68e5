// What somebody has set off: throws, launches, rockets, shots that explode, skills. Clients fly these things and report
// what comes of them. Each report takes from an entry here, or nothing has caused it:
//
//     NoteLaunch(thrower, {.weaponId = weaponId, .start = place});  // everybody is told of it
//     if (const auto hit = TakeLaunchHit(reporter, slot, weaponId, victim)) …  // it has hurt him
//     if (!TakeLanding(thrower, weaponId, place)) return;            // it breaks, sticks, opens
//
// The entries are kept by slot, and outlive the thrower's death, and his stay.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>
#include <initializer_list>
#include <optional>

class CCharacter;
class CWeapon;
struct WeaponBute;

struct Launch {
    int weaponId = kNoWeapon;       ///< its second part counts as the same
    std::optional<LTVector> start;  ///< none: it can come down anywhere
    std::optional<float> damage;    ///< the most that it does; none: the weapon's
    bool repeats = false;           ///< hurts again and again, as fires and skills do
};
/// Answers when: clock, ms.
std::uint32_t NoteLaunch(const CCharacter& launcher, const Launch& launch);

struct LaunchHit {
    HOBJECT launcher;  ///< null when he has left since
    int side = 0;      ///< his, as `GetSide` has it
    float damage = 0;  ///< the most that it does
};
/// An explosion hurts each victim once, and so does that of its second part; a fire as long as it burns. What has been
/// thrown explodes in one place. Nothing when somebody in that slot can't have done it. No message tells what the
/// computer players throw whom a client drives: it costs them a round when it hurts the first one.
std::optional<LaunchHit> TakeLaunchHit(const CCharacter& reporter, int slot, int weaponId, HOBJECT victim);
/// What hits only one: he claims it by the time that everybody was told of it. Answers what has hit, null for nothing.
const WeaponBute* TakeThrownHit(const CCharacter& thrower, int weaponId, std::uint32_t time, HOBJECT victim);

/// It has arrived there, which it does once. False when it can't have. The first one is for any of several weapons.
bool TakeLanding(const CCharacter& launcher, std::initializer_list<int> weaponIds, const LTVector& place);
bool TakeLanding(const CCharacter& launcher, int weaponId, const LTVector& place);
/// The same for a grenade of that kind ("SubType"), or else for his oldest one. Null for none.
const WeaponBute* TakeGrenadeLanding(const CCharacter& thrower, int kind, const LTVector& place);

/// ms since he has last set such a thing off, while it may still do something.
std::optional<std::uint32_t> GetLaunchAge(const CCharacter& launcher, int weaponId);

/// The most that one of them may do; 0 for none.
float GetLaunchedDamage(const CCharacter& launcher, int weaponId);

int CountLaunches(const CCharacter& launcher);

void ClearLaunches();

/// Before a computer player loses rounds of a weapon: if they are grenades, he has thrown them, and they may still
/// explode.
void RememberGrenades(const CCharacter& bot, const CWeapon& weapon, int rounds);
/// The same before he loses all weapons.
void RememberGrenades(const CCharacter& bot);

/// Who is on the same side does less harm to each other, or none.
int GetSide(const CCharacter& character);

/// Grenades, bombs and rockets hurt by their explosion, and not by what a shot hits.
bool OnlyExplodes(const WeaponBute& weapon);
/// A gun whose shots do harm also where they hit nobody: they explode, burn or stick.
bool AlsoExplodes(const WeaponBute& weapon);
