// Where a character keeps a weapon: in a slot, in a bag, in his hand. A handle or a pointer serves within one call;
// whoever holds on to a weapon for longer has a WeaponPlace for it.
//
// A weapon may lie in several places of its owner at once. When the last of them gets something else, or goes with its
// character, the weapon leaves the world, and all that belongs to it: linked weapons, the second part. Who drops a
// weapon gives it away: his places are empty from then on, and stay so, whoever picks it up. So nothing is released by
// hand, and nothing cleared:
//
//     m_nStowedWeapon = slot;                           // it waits there
//     slot = CreateWeapon(weaponId, tCharacterIndex);
//     …
//     slot = m_nStowedWeapon;                           // the other one is gone
//     m_nStowedWeapon = kNoWeapon;
//
// One that was never put anywhere, as a level's offer or a monster's weapon, stays until ReleaseWeapon. That also takes
// a weapon from whoever has it.
#pragma once

#include "shell/numbers.h"

#include <cstdint>

class CWeapon;

class WeaponPlace {
public:
    WeaponPlace() = default;
    explicit WeaponPlace(std::uint16_t handle) {
        if (handle != kNoWeapon) Take(handle);
    }
    WeaponPlace(const WeaponPlace& other) : WeaponPlace(std::uint16_t{other}) {}
    ~WeaponPlace() {
        if (IsSet()) LetGo();
    }
    WeaponPlace& operator=(const WeaponPlace& other) { return *this = std::uint16_t{other}; }
    WeaponPlace& operator=(std::uint16_t handle) {
        if (IsSet() || handle != kNoWeapon) Change(handle);  // most are empty and stay so: a bag change sets hundreds
        return *this;
    }

    /// kNoWeapon when there is none, or no longer. A temporary place can't say it: its weapon may be gone at once.
    operator std::uint16_t() const& { return FindWeapon() ? m_nHandle : kNoWeapon; }
    operator std::uint16_t() const&& = delete;
    bool IsSet() const { return m_nHandle != kNoWeapon; }  ///< also when its weapon has gone since
    /// Null when the place says kNoWeapon.
    CWeapon* FindWeapon() const { return IsSet() ? FindHisWeapon() : nullptr; }

private:
    CWeapon* FindHisWeapon() const;
    void Change(std::uint16_t handle);
    void Take(std::uint16_t handle);
    void LetGo();

    std::uint16_t m_nHandle = kNoWeapon;
    std::uint32_t m_nClaim = 0;  ///< the weapon has another one once it has changed hands
};

/// The same for a weapon that is used all the time: it serves as a pointer, null without a weapon.
class WeaponInHand {
public:
    WeaponInHand& operator=(const CWeapon* weapon);
    operator CWeapon*() const { return m_Place.FindWeapon(); }
    CWeapon* operator->() const { return *this; }

private:
    WeaponPlace m_Place;
};
