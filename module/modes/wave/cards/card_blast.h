// The explosions of tech cards.
#pragma once

#include "character/damage.h"
#include "engine/message.h"
#include "engine/types.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

class CCharacter;
class TechCard;

struct BlastHit {
    HOBJECT m_hTarget;
    LTVector m_vPosition;
    float m_fDamage = 0;
    bool m_bStructure = false;
};

/// Players, soldiers and structures that nothing shelters. At the rim it does half the damage.
std::vector<BlastHit> FindBlastHits(const LTVector& centre, float radius, float damage);

/// Structures of both teams are hit, but only enemies.
struct CardBlast {
    static constexpr int kNoFriends = -1;

    void Deal(std::span<const BlastHit> hits) const;

    HOBJECT m_hSender;         ///< who deals it
    int m_nTeam = kNoFriends;  ///< his
    DamageStruct m_Hit;        ///< what everybody gets, but for the amount
    bool m_bTellOfStructures = true;

private:
    bool IsEnemy(HOBJECT target) const;
};

/// What goes off where the player of a card has died.
struct DeathExplosion {
    /// As his client reports it. Answers where; none when the report isn't his own.
    std::optional<LTVector> Explode(const TechCard& card, const CCharacter* player, MessageReader message) const;

    float m_fRadius = 0;  ///< cm
    float m_fDamage = 0;
    float m_fReductionRatio = 1;  ///< how fast the damage to players gets less with the distance
};
