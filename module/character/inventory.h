// Match items in effect on a character, and the ammunition of weapons that were lent to it.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <cstdint>

/// A match item that is in effect.
struct TimeItemEntry {
    std::uint32_t m_nStart = 0;  ///< clock, ms
    std::uint32_t m_nItem = 0;   ///< number of the match item, 0 to 9
};

/// Ammunition of a weapon that was lent to the character: it finds what it left when it takes the weapon again.
struct StockEntry {
    std::uint16_t m_nId = kNoWeapon;
    std::uint16_t m_nCountA = 0;  ///< reserve now, and at the start of each life
    std::uint16_t m_nStartA = 0;
    std::uint16_t m_nCountB = 0;  ///< the same for the magazine of the weapon's second part
    std::uint16_t m_nStartB = 0;
};

/// Bodies: lent_weapons.cpp
class StockTable {
public:
    void AddEntry(std::uint16_t id, std::uint16_t countA, std::uint16_t countB);
    std::uint16_t GetCountA(std::uint16_t id) const;  ///< 0 without an entry
    std::uint16_t GetCountB(std::uint16_t id) const;
    void SetCountA(std::uint16_t id, std::uint16_t count);
    void TakeB(std::uint16_t id);  ///< one round, if there is any
    void ResetCounts();  ///< back to the start counts

private:
    std::array<StockEntry, 5> m_Entries;
};
