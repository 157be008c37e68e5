// What one shot of a player does to structures, for the clients.
#pragma once

#include "engine/types.h"

#include <boost/container/static_vector.hpp>

#include <cstdint>

class CCharacter;
struct DamageStruct;

class WaveShotRecord {
public:
    static WaveShotRecord& GetInstance();

    // For each shot, in this order.

    void Begin(const CCharacter* shooter, const DamageStruct& shot);
    void Add(const CCharacter* shooter, HOBJECT target, float damage);  ///< hits on other things don't count
    void Flush(const CCharacter* shooter);

private:
    struct Hit {
        HOBJECT m_hTarget;
        float m_fDamage = 0;
    };

    HOBJECT m_hShooter;
    std::uint8_t m_nSlot = 0;
    std::uint8_t m_byFireValue = 0;
    bool m_bActive = false;
    boost::container::static_vector<Hit, 32> m_Hits;
};
