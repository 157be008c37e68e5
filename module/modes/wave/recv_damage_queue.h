// Who hurt a character lately. When it dies, they share the experience for it.
#pragma once

#include "engine/types.h"

#include <vector>

class CCharacter;

/// Bodies: recv_damage_queue.cpp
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
        float m_fTime = 0;  ///< seconds of the clock
    };
    std::vector<Entry> m_Entries;
    HOBJECT m_hOwner;
};
