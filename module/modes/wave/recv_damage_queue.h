// Who hurt a character lately. When it dies, they share the experience for it.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <vector>

class CCharacter;

/// Only the Wave modes book damage.
class WaveRecvDamageQueue {
public:
    void SetOwner(HOBJECT owner) { m_hOwner = owner; }
    void AddDamage(HOBJECT attacker, int amount);  ///< but not the owner's own
    /// Credits the death; false when `victim` isn't the owner, or nobody gets anything. The killer may be null.
    bool OnOwnerKilled(CCharacter* killer, CCharacter* victim);

private:
    struct Entry {
        HOBJECT m_hAttacker;
        int m_nAmount = 0;
        std::uint32_t m_nTime = 0;  ///< clock, ms
    };
    struct Share {
        HOBJECT m_hAttacker;
        int m_nAmount = 0;
    };

    void DropOldEntries(std::uint32_t now);
    std::vector<Share> SumUp(std::uint32_t now);  ///< in the order of their first hits
    void CreditPlayerKill(CCharacter* killer, CCharacter& victim);
    void CreditSoldierKill(const CCharacter* killer, int team);

    std::vector<Entry> m_Entries;
    HOBJECT m_hOwner;
    HOBJECT m_hLastAttacker;  ///< however long ago
};
