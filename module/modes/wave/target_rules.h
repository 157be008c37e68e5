// Whom the squads, towers and cards of the Wave modes may attack, what they can see, and what stops their shots.
#pragma once

#include "engine/server.h"
#include "engine/types.h"

#include <cstdint>

class AIServerObject_Wave;
class CCharacter;

/// What can be attacked: players, soldiers, towers and camps.
inline constexpr std::uint32_t kFindWaveTargets = kFindPlacedWeapons | kFindMonsters | kFindCores | kFindPlayers;

/// What a squad looks out with.
struct WaveSquadSight {
    virtual ~WaveSquadSight() = default;
    virtual AIServerObject_Wave* GetLeader() const = 0;  ///< null for an empty squad

    static constexpr int kViewCone = 2;

    int m_nTeam = 0;
    int m_nViewMode = 0;  ///< kViewCone: it sees what is in front of it only
    LTVector m_vFacing;
    float m_fConeAngle = 0;  ///< degrees to each side
};

bool IsEnemyOf(int team, const CCharacter& fighter);  ///< a soldier, or a player who has a record
bool IsObjectInSmoke(HOBJECT object);
bool CanSquadAttackTarget(HOBJECT target, int targetKind, const WaveSquadSight& squad);  ///< a TargetKind
bool IsInSquadViewCone(HOBJECT target, const WaveSquadSight& squad);
LTVector PositionOf(HOBJECT object);
float GetObjectDistanceSq(HOBJECT a, HOBJECT b);

bool IsWallBetween(const LTVector& from, const LTVector& to);  ///< seen from there
/// The same from both ends, where a wall counts only if both see it. A tower that is near is seen anyway.
bool HasClearLineToTarget(const LTVector& from, const LTVector& to, HOBJECT target);

bool IsShieldUp(HOBJECT player);  ///< of his Shield card, which stops shots from the front
void SendStoppedByShield(const CCharacter& player, int damageType);

// For rays: does it stop at this object?

bool IsWallForSight(HOBJECT object);  ///< solid geometry of the level, fixed or moving
bool IsWorldOrModelFilter(HOBJECT object);
