// What a player has done to whom in this life; he sees it when he dies.
#pragma once

#include "shell/numbers.h"

#include <boost/container/static_vector.hpp>

#include <cstdint>
#include <string_view>

class CCharacter;

/// One line of the statistics as the client gets it, byte for byte.
struct HitStatistics {
    char m_szName[14] = {};
    std::int16_t m_nDamage = 0;
    std::uint8_t m_bKilled = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint32_t m_nHitNode = 0;
    std::int32_t m_nKills = 0;
    std::int32_t m_nItemMarker = -1;  ///< kUseBoost: the victim wears what softens hits
    std::uint8_t m_nRank = 0;
};
static_assert(sizeof(HitStatistics) == 36);

struct HitRecord {
    HitStatistics m_Statistics;
    std::uint32_t m_nVictimDeaths = 0;  ///< with the name, the record's key: each of his lives is a victim of its own
};

/// A hit that was dealt.
struct HitReport {
    std::string_view m_Name;
    int m_nDamage = 0;
    bool m_bKilled = false;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint32_t m_nHitNode = 0;
    std::uint32_t m_nVictimDeaths = 0;  ///< before the hit
    CCharacter* m_pVictim = nullptr;
};

/// Damage that clients are asked to work out: up to 8 hits of up to 4 values.
using DamageValues = boost::container::static_vector<boost::container::static_vector<std::uint16_t, 4>, 8>;
