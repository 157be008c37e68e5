// Where the ground is under a place of a monster's way.

#include "ai/path_tools.h"
#include "ai/server_object.h"
#include "nav/nav_mesh_manager.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/shell_state.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

// Added to the usual height when nothing was met: the further casts use kMonsterHeight + 100, +
// 200 and + 300.
constexpr float kRayStep = 100;
constexpr int kFurtherRays = 3;
constexpr float kHeavyDoor = 800;
constexpr float kNearGround = 600, kFarFromPath = 1000;
constexpr float kSearchHeight = 280;  // from there it looks for the ground of a steep way
constexpr float kSameGround = 100;
constexpr float kLevelLeg = 0.001f, kSteepLeg = 0.349f;  // a height, and radians

constexpr auto& IsLevel = RayFilterObjectType2;

/// What stands in the level and carries a monster.
constexpr auto CarriesMonsters = [](HOBJECT object) {
    return IsBreakableObject(object) || (IsDoorObject(object) && g_pPhysics->Mass(object) >= kHeavyDoor);
};

float HeightDifference(const LTVector& a, const LTVector& b) { return std::abs(a.y - b.y); }

/// The way to the current point; nothing when it isn't on a path, or goes neither up nor down.
std::optional<LTVector> GetSlopingLeg(const AIServerObject& monster) {
    const int index = monster.m_nPathPointIndex;
    // A leg needs the point before it too, so the first point of a path has none.
    if (index <= 0 || index >= monster.GetPathPointCount()) return {};
    const auto place = static_cast<std::size_t>(index);
    const LTVector leg = Normalized(monster.m_vecPathPoints[place] - monster.m_vecPathPoints[place - 1]);
    if (std::abs(leg.y) <= kLevelLeg) return {};
    return leg;
}

// The leg has length 1, and its squared horizontal part goes into the arc cosine. The limit is
// therefore met when x² + z² falls to about 0.94, which is a y of about 0.246. Rounding can lift
// the sum just above 1, where acos would give NaN, hence the min.
bool GoesSteeplyUp(const LTVector& leg) {
    return leg.y > 0 && std::acos(std::min(leg.x * leg.x + leg.z * leg.z, 1.0f)) >= kSteepLeg;
}

/// Whether the monster's path has nothing to do with this ground any more.
bool IsPathLost(const AIServerObject& monster, const LTVector& ground) {
    if (monster.HasLeftMesh()) return false;
    const auto& [first, second] = g_pSShell->m_WorldEndPoints;
    if (ground.y <= std::min(first.y, second.y) || ground.y >= std::max(first.y, second.y)) return false;
    // At index 0 this wraps to the greatest value, and the comparison with the size then turns it
    // down.
    const auto previous = static_cast<std::size_t>(monster.m_nPathPointIndex) - 1;
    if (monster.GetPathPointCount() > 3 && previous < monster.m_vecPathPoints.size() &&
        HeightDifference(ground, monster.m_vecPathPoints[previous]) > kFarFromPath)
        return false;
    const auto below = CastDown(ground, kSearchHeight, kCastObjects | kCastIgnoreNonSolid, IsLevel);
    return below && HeightDifference(below->point, ground) < kSameGround;
}

}  // namespace

std::optional<CastHit> CastToGround(const LTVector& point, float height, bool atObjects) {
    return atObjects ? CastDown(point, height, kCastObjects | kCastIgnoreNonSolid, CarriesMonsters)
                     : CastDown(point, height, kCastIgnoreNonSolid, IsLevel);
}

// Both kinds of ground are tried at the usual height before any longer ray, in the order that
// objectsFirst gives. A hit at the usual height goes through CorrectGroundPoint, a further one is
// returned as it is. `found` is only ever set to false, so the caller has to start with true.
LTVector AIServerObject::FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found) {
    if (m_bSpawnMoveStarted) return point;
    for (const bool atObjects : {objectsFirst, !objectsFirst}) {
        const std::optional<CastHit> ground = CastToGround(point, kMonsterHeight, atObjects);
        if (!ground) continue;
        LTVector place = point;
        CorrectGroundPoint(*ground, point, place);
        return place;
    }
    for (int i = 1; i <= kFurtherRays; ++i) {
        const float height = kMonsterHeight + static_cast<float>(i) * kRayStep;
        for (const bool atObjects : {objectsFirst, !objectsFirst})
            if (const std::optional<CastHit> ground = CastToGround(point, height, atObjects)) return ground->point;
    }
    if (found) *found = false;
    return point;
}

void AIServerObject::CorrectGroundPoint(const CastHit& ground, const LTVector& point, LTVector& out) {
    if (IsCharacterObject(ground.object)) {
        out = point;
        return;
    }
    // Here and below, `out` keeps what the caller put in unless a branch writes it;
    // FindGroundPoint fills it with the point itself.
    if (!m_bMobile) return;
    if (HeightDifference(point, ground.point) <= kNearGround) {
        out.y = ground.point.y + m_fHoverHeight * RuleHook_GetRacingFactor63();
        return;
    }
    // Ground more than 600 away is only accepted on a steep climb, after a second look from
    // kSearchHeight at the same kind of ground as the first hit.
    if (const std::optional<LTVector> leg = GetSlopingLeg(*this)) {
        LTVector met = ground.point;
        if (GoesSteeplyUp(*leg)) {
            if (const auto again = CastToGround(point, kSearchHeight, !IsLevel(ground.object))) {
                met = again->point;
                if (HeightDifference(point, met) <= kNearGround) {
                    out.y = met.y + m_fScale * kMonsterHeight;
                    g_pServer->Print(PrintLevel::Information, FormatString("%d : GetRayPos() 보정\n", m_nAIIndex));
                }
            }
        }
        // Uses the second hit if there was one. The mark stays set after this call, and only with
        // it can distant ground cost the monster its path.
        if (HeightDifference(m_vLegStart, m_vLegTarget) > kFarFromPath || HeightDifference(point, met) > kFarFromPath)
            m_bGroundFixed = true;
    }
    if (m_bGroundFixed && IsPathLost(*this, ground.point)) ClearPath();
}
