// What a player has done in a match of tower or canyon, for his own eyes.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstdint>

class CAI3DamageChartSystem {
public:
    void Reset();
    void Start(int slot);  ///< from now on the time counts, and what has passed since the reset
    void Update();
    void AddDamage(int amount);
    void AddBonusDamage(int amount, int attribute);  ///< 1 to 3, `AI3ServerObject`'s attribute type
    void AddKill() { ++m_nKills; }
    void Send(HCLIENT client) const;

    // What his defence weapon has done. His controller fills it in before it is sent.

    int m_nDefenceWeapon = 0;  ///< the one that he brings, 0 to 7
    int m_nDefenceWeaponUses = 0;
    int m_nDefenceWeaponKills = 0;
    int m_nDefenceWeaponDamage = 0;

private:
    bool m_bRunning = false;
    int m_nSlot = 0;
    int m_nDamage = 0;
    std::array<int, 3> m_anBonusDamage{};  ///< by attribute
    int m_nKills = 0;
    std::uint32_t m_nTime = 0;  ///< ms
    std::uint32_t m_nLastUpdate = 0;
};
