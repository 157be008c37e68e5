// What the source files of monsters' ways share: those that scripts describe walk a little differently.
#pragma once

#include "ai/path_util.h"
#include "ai/server_object.h"
#include "protocol/ai.h"

#include <cstdint>
#include <optional>
#include <span>

class AIServerObjectEx;
class NavMeshManager;

LTVector GetEnginePosition(const AIServerObject& monster);  ///< without what its own class adds

/// A step of a monster on its path, from the place where it stands.
struct PathStep {
    AIServerObject& monster;
    const LTVector from = GetEnginePosition(monster);
    const bool hasPrevious = monster.m_nPathPointIndex > 0 && monster.GetPathPointCount() > 0;
    const bool onWallLink = hasPrevious && !monster.IsPathPointUsable(monster.m_nPathPointIndex - 1);

    LTVector Toward(const LTVector& goal) const;  ///< where this step ends
    /// Whether the monster may go to the place, which changes when it has to go another way.
    AIObjectPathUtil::Move Test(LTVector& place, bool check) const;
    /// The same for a way beside the path, on the ground below.
    AIObjectPathUtil::Move TestAside(LTVector& place) const;
    void GoTo(const LTVector& place) const;
    void TurnAndGoTo(const LTVector& place) const;
    void RememberDetour(const LTVector& place) const;
    /// Goes there, or past what stands in the way. `arrived`: a point of the path ends the step.
    void Take(LTVector place, bool arrived) const;
};

/// Who stands at that point of another one's way; `position` is set to where he stands. Null for nobody.
AIServerObjectBase* FindBodyAt(AIServerObjectManager* manager, const AIServerObjectBase& own, const LTVector& point,
                               LTVector& position);

void StartWalkRamp(AIServerObject& monster);  ///< after a stop it gets going slowly

/// Clients draw the way of that one.
void SendDebugPath(int aiIndex, std::span<const LTVector> points);

void DropPath(AIServerObject& monster);
/// Of two entries for one place the one with a link key stays.
void AddPathPoint(AIServerObject& monster, const LTVector& point, std::uint32_t flag, const LTVector& normal, int key);
void StartOnPath(AIServerObject& monster, const LTVector& target);  ///< a new one: the clock of the next begins
/// Of those that scripts describe: where the search for a way begins, on the ground, and what it has found.
LTVector GetWayStart(const AIServerObjectEx& monster);
void TakeWay(AIServerObjectEx& monster, const NavMeshManager& found);
void PlanPathRetry(AIServerObject& monster);  ///< there is no way: later it asks again
/// It stands in a closed part of the mesh and will never get out. False when it has to live on.
bool EndOffMesh(AIServerObject& monster);

bool IsReachableOnMesh(const LTVector& from, const LTVector& to, unsigned slot);

/// Straight down from so far above the point, at the level or at what stands in it and carries a monster.
std::optional<CastHit> CastToGround(const LTVector& point, float height, bool atObjects);

/// Its next place in a jump that `WallNaviJump` has begun; nothing when the jump is over.
std::optional<LTVector> AdvanceJump(AIServerObject& monster);

bool EntersNewLeg(AIServerObject& monster);                        ///< once for each point of its path
std::optional<AIJump> FindLegJump(const AIServerObject& monster);  ///< to the current point; none where it walks
/// Of walkers in chains each time, of others every second time.
void SendMonsterVelocity(AIServerObject& monster, const LTVector& position, const LTVector& velocity,
                         const LTVector& direction);
