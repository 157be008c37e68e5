// What scripts say about the attacks of a weapon.

#include "ai/scripted/weapon.h"
#include "script/script_host.h"

namespace {

// Valid numbers are 0 to 255, so a script cannot make a list longer than 256 entries.
constexpr int kMostAttacks = 256;

/// A number that no attack can have is ignored.
template <class T>
void Set(std::vector<T>& list, int attack, T value) {
    if (attack < 0 || attack >= kMostAttacks) return;
    const auto place = static_cast<std::size_t>(attack);
    // Only this list grows, so the lists of one weapon may differ in length, and readers need
    // their fallback for a missing entry. Skipped places become zero or empty: setting attack 4 in
    // a list of two makes five entries, with 2 and 3 zero. In m_FireType that zero means
    // kInstantFire, whereas a number beyond the list reads as -1.
    if (place >= list.size()) list.resize(place + 1);
    list[place] = value;
}

float Get(const std::vector<float>& list, int attack) {
    const auto place = static_cast<std::size_t>(attack);  // a negative one is beyond the list
    return place < list.size() ? list[place] : 0;
}

}  // namespace

float AIWeaponEx::GetFireAttackDelay(int attack) const { return Get(m_FireAttackDelay, attack); }
float AIWeaponEx::GetDamageRange(int attack) const { return Get(m_DamageRange, attack); }

// Kept without the fire rate, which GetFireInterval multiplies in at each reading.
void AIWeaponEx::SetFireInterval(int attack, float seconds) { Set(m_FireInterval, attack, seconds); }
void AIWeaponEx::SetFireType(int attack, int value) { Set(m_FireType, attack, value); }
void AIWeaponEx::SetFireModeAnimName(int attack, const std::string& name) { Set(m_FireModeAnimName, attack, name); }
void AIWeaponEx::SetFireAnimIndex(int attack, int value) { Set(m_FireAnimIndex, attack, value); }
void AIWeaponEx::SetFireDamageAmount(int attack, int value) { Set(m_FireDamageAmount, attack, value); }
void AIWeaponEx::SetFireDamageType(int attack, int value) { Set(m_FireDamageType, attack, value); }
// Scripts speak in metres but the list holds centimetres, so 1.5 is kept as 150.
void AIWeaponEx::SetFireRange(int attack, float metres) { Set(m_FireRange, attack, metres * kCentimetres); }
void AIWeaponEx::SetDamageRange(int attack, float metres) { Set(m_DamageRange, attack, metres * kCentimetres); }
void AIWeaponEx::SetFireAttackDelay(int attack, float seconds) { Set(m_FireAttackDelay, attack, seconds); }
