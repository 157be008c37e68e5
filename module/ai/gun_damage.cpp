/*
 * Works out what a bullet does over a distance, and which factor counts for the part of the body
 * that it hits.
 */
#include "ai/gun_damage.h"

#include "data/weapon_bute.h"
#include "shell/numbers.h"

#include <algorithm>

// The loss is linear. With a damage of 100 and a factor of 0.02, 10 metres leave 80, and from 50
// metres on it is 0 and never negative.
float GetDamageAt(const WeaponBute& weapon, float metres) {
    return weapon.AmmoDamage * std::max(1 - weapon.DamageFactorByDistance * metres, 0.0f);
}

// `hitPart` is never an index itself: 1 and 2 read entry 1, 3 and 4 read entry 3, and every other
// number reads entry 20.
float GetPartFactor(const std::array<float, 30>& factors, int hitPart) {
    constexpr std::size_t kHead = 1, kBody = 3, kLegs = 20;
    if (IsOneOf(hitPart, 1, 2)) return factors[kHead];
    return factors[IsOneOf(hitPart, 3, 4) ? kBody : kLegs];
}
