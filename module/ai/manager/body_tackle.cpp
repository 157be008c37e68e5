// Players who run into monsters push them aside, and these push each other.

#include "ai/manager/body_grid.h"
#include "ai/manager/object_manager.h"
#include "ai/monster_hit.h"
#include "ai/server_object.h"
#include "data/ai_tables.h"
#include "modes/arcade/racing.h"
#include "nav/nav_mesh_manager.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"

namespace {

constexpr float kPlayerRadius = 30;
constexpr float kVehicleRadius = 10;  // for those whom it runs over
constexpr float kUsualSpeed = 800;    // of a player who stands
// Added to the overlap, so that two bodies don't touch again at once.
constexpr float kGap = 10;            // between bodies that have been separated
// A cosine: anything within about 18 degrees counts as straight on.
constexpr float kHeadOn = 0.95f;
constexpr float kPushLoss = 0.5f;
constexpr float kWallSearch = 250, kUsualWallSearch = 100;

// Someone who stands still pushes with the usual speed, so that monsters don't stay inside him.
LTVector GetPushVelocity(const LTVector& direction, float speed) {
    return direction * (speed == 0 ? kUsualSpeed : speed);
}

/// Not a number when there is no direction.
LTVector GetUnit(const LTVector& v) { return v / VectorLength(v); }

bool CanBePushed(const AIServerObject& monster) {
    return monster.m_bAlive && monster.m_nStartMoveType != kStartsOnItsPoint && !monster.m_bSpawnMoveStarted;
}

/// Whether a player's body, at its speed, meets a monster's. `distanceSqr` is how far they count as apart.
bool IsMet(const AIBody& body, const LTVector& position, const LTVector& velocity, float radius, float& distanceSqr) {
    const LTVector way = position - body.vPosition;
    const float reach = body.fKnockRowValue + radius;
    distanceSqr = VectorLengthSqr(way);
    // Both lengths are checked because a unit vector of nothing is not a number.
    if (VectorLengthSqr(velocity) > 1 && distanceSqr > 1) {
        const float ahead = DotProduct3(GetUnit(way), GetUnit(velocity));
        // The reach grows with speed direction and weight, not with the amount of speed. For a
        // reach of 30 and a factor of 18, an `ahead` of 1 gives 540 and takes 291600 off the
        // squared distance. An `ahead` of 0.5 gives 270 and takes off 36450.
        const float sweep = reach * ahead * body.fWeightFactor;
        if (sweep > 0) {
            distanceSqr -= sweep * sweep * ahead;
            // Collide takes the root of this, so it must not be negative.
            if (distanceSqr < 0) distanceSqr = 1;
        }
    }
    // With a player's 30 and a usual monster's 60, contact begins below 90.
    const float contact = reach + body.fRadius;
    return distanceSqr < contact * contact;
}

/// Whoever is hit straight on gives way to one side. False when there is no side.
bool Deflect(LTVector& normal, const AIBody& body, const LTVector& direction) {
    // Written as a negation, so that a cosine that is not a number also leaves the normal as it
    // is.
    if (!(DotProduct3(Normalized(direction), normal) > kHeadOn)) return true;
    LTRotation rotation;
    if (body.pOwner) g_pServer->GetRotation(body.pOwner->m_hObject, rotation);
    LTVector side = GetRotationRight(rotation);
    if (Rand() % 2 != 0) side = side * -1;
    Normalize(side);
    // Multiplied axis by axis, which is no cross product. If normal and side share no axis, like
    // (1, 0, 0) and (0, 0, 1), nothing is left, the unit is not a number and the caller gives up
    // the collision.
    normal = GetUnit({normal.x * side.x, normal.y * side.y, normal.z * side.z});
    return IsFinite(normal);
}

bool HasGround(const LTVector& point) { return g_pNavMeshManager->FindNearestPoly(point, 0); }

/// Two bodies swap their speeds towards each other and are moved apart. A fixed one leaves both shares to the other.
/// `share`: how much of the overlap each takes.
void Collide(AIBody& a, AIBody& b, float distanceSqr, const LTVector* direction, float share) {
    // Points from b to a. Two bodies in the same place have no direction and are left alone.
    LTVector normal = GetUnit(a.vPosition - b.vPosition);
    if (!IsFinite(normal)) return;
    // Radii of 30 and 60 at a distance of 80 give 20, including the gap.
    const float overlap = a.fRadius + b.fRadius - std::sqrt(distanceSqr) + kGap;
    // Measured before Deflect turns the normal: the speed is that along the line between the
    // bodies, while the push goes along the new direction. If a moves at -800 along the normal and
    // b stands, the difference is 800, so a ends at 0 and b at -800. If a is fixed, b takes both
    // shares and ends at -1600.
    const float difference = DotProduct3(b.vVelocity - a.vVelocity, normal);
    // Must come before the first change, so that a failure leaves both bodies untouched.
    if (direction && !Deflect(normal, b, *direction)) return;

    (a.bFixed ? b : a).vVelocity += normal * (a.bFixed ? -difference : difference);
    (b.bFixed ? a : b).vVelocity += normal * (b.bFixed ? difference : -difference);

    const LTVector apart = normal * (share * overlap);
    // If a is fixed, b takes over its share, provided that there is ground where this leads. The
    // share of b itself follows below without such a test.
    if (!a.bFixed)
        a.vPosition += apart;
    else if (HasGround(b.vPosition - apart))
        b.vPosition -= apart;
    (b.bFixed ? a : b).vPosition += b.bFixed ? apart : apart * -1;
    // Only writes it down. MoveBody later replaces a velocity that is not a number by zero.
    if (!IsFinite(a.vVelocity) || !IsFinite(b.vVelocity))
        PrintLog(PrintLevel::Debug, "ResolveTackleCollide\nRHS : P : %f %f %f V: %f %f %f\nLHS P: %f %f %f V: %f %f %f",
                 b.vPosition.x, b.vPosition.y, b.vPosition.z, b.vVelocity.x, b.vVelocity.y, b.vVelocity.z,
                 a.vPosition.x, a.vPosition.y, a.vPosition.z, a.vVelocity.x, a.vVelocity.y, a.vVelocity.z);
}

/// Whoever was pushed off the mesh stops at the nearest wall.
void KeepInside(AIBody& body) {
    NavMeshManager& mesh = *g_pNavMeshManager;
    if (body.bFixed || !mesh.GetSample(0) || HasGround(body.vPosition)) return;
    // The radius belongs to the shared mesh manager. It is widened for this one search and put
    // back before any return, or later searches would use the wide one.
    mesh.SetWallSearchRadius(kWallSearch, 0);
    const bool isFound = mesh.FindPathPoints(body.vPosition, body.vPosition, 0);
    mesh.SetWallSearchRadius(kUsualWallSearch, 0);
    if (!isFound || !mesh.hitPoint) return;
    const float distance = VectorDistance(*mesh.hitPoint, body.vPosition);
    // Closer than 1 is as good as there, and a wall beyond the search radius doesn't count.
    if (!(distance > 1 && distance < kWallSearch)) return;
    body.vPosition = *mesh.hitPoint;
    body.vVelocity = {};
    // Marks it for the last pass of ResolveTackle, which would otherwise not move a monster that
    // the player hasn't touched.
    body.bPushed = true;
}

void Push(AIServerObject& monster) {
    monster.m_Body.bPushed = true;
    // The old path began at a place where the monster no longer stands.
    monster.ClearPath();
    monster.m_eMoveState = kMoveStateNobody;
}

void PushByPlayer(AIServerObject& monster, AIBody& player, const LTVector& direction, CPlayerObj* who) {
    AIBody& body = monster.m_Body;
    float distanceSqr = 0;
    if (IsMet(body, player.vPosition, player.vVelocity, kPlayerRadius, distanceSqr)) {
        // The player's body is fixed, so the monster takes both shares. An overlap of 20 moves it
        // by up to 40 with a share of 1, and by up to 20 in racing, where it is not deflected
        // either.
        Collide(player, body, distanceSqr, IsRacingMode() ? nullptr : &direction, IsRacingMode() ? 0.5f : 1.0f);
        Push(monster);
        if (!IsRacingMode()) g_pAIServerObjectManager->QueueBodyKill(&monster, who);
    }
    // Also done without contact, so that a monster which is already off the mesh is brought back.
    if (!IsRacingMode()) KeepInside(body);
}

void PushEachOther(AIServerObject& a, AIServerObject& b, const LTVector& direction) {
    // Height doesn't count between monsters, while it does between a player and a monster.
    const float distanceSqr = HorizontalDistanceSqr(a.m_Body.vPosition, b.m_Body.vPosition);
    const float contact = a.m_Body.fRadius + b.m_Body.fRadius;
    if (distanceSqr >= contact * contact) return;
    Collide(a.m_Body, b.m_Body, distanceSqr, &direction, 1);
    Push(a);
    Push(b);
}

void MoveBody(AIServerObject& monster) {
    AIBody& body = monster.m_Body;
    const LTVector ground = monster.FindGroundPoint(body.vPosition, false);
    g_pServer->SetPosition(monster.m_hObject, ground);
    // Each step halves the speed, 800 to 400 to 200. In racing it ends at once.
    body.vVelocity = body.vVelocity * (IsRacingMode() ? 0 : kPushLoss);
    // Comes after the multiplication, because not a number times 0 is still not a number.
    if (!IsFinite(body.vVelocity)) body.vVelocity = {};
    monster.AnnounceMovement(ground, body.vVelocity);
}

}  // namespace

void AIBody::Advance(float seconds) { vPosition += vVelocity * seconds; }

// Works in three passes over one list: the player against the monsters, the monsters against each
// other, and then the move. The first two change the records in m_Body, and only the last one sets
// positions in the engine.
void AIObjectGrid::ResolveTackle(const LTVector& position, const LTVector& direction, float speed, float seconds,
                                 CPlayerObj* player) {
    m_Bodies.clear();
    for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
        if (auto* const monster = AsMonster(object); monster && CanBePushed(*monster))
            m_Bodies.push_back(monster);

    AIBody own{.vVelocity = GetPushVelocity(direction, speed),
               .vPosition = position,
               .fRadius = kPlayerRadius,
               .bFixed = true,
               .bPushed = true};
    for (AIServerObject* const monster : m_Bodies)
        if (monster->m_eKnockState != kKnockFlight) PushByPlayer(*monster, own, direction, player);

    // A push travels on within this pass. If the first monster was pushed and touches the second,
    // the second is pushed as well and can then push the third. Each pair is looked at once.
    for (std::size_t i = 0; i < m_Bodies.size(); ++i) {
        AIServerObject& a = *m_Bodies[i];
        if (a.m_eKnockState == kKnockFlight) continue;
        for (std::size_t j = i + 1; j < m_Bodies.size(); ++j)
            if (a.m_Body.bPushed || m_Bodies[j]->m_Body.bPushed) PushEachOther(a, *m_Bodies[j], direction);
    }

    for (AIServerObject* const monster : m_Bodies) {
        if (!monster->m_Body.bPushed || monster->m_eKnockState == kKnockFlight) continue;
        MoveBody(*monster);
        // UpdateCell would start the despawn timer of a monster that is in no cell, so such a one
        // is left out. One that has been pushed out of the grid does get the timer.
        if (GetCell(monster->GetGridCell())) UpdateCell(monster);
    }
}

// Uses the same test for contact as a push, but with the smaller radius, and moves nobody.
void ResolveTackleKills(AIServerObjectManager& manager, const LTVector& position, const LTVector& direction,
                        float speed, CPlayerObj* player) {
    const LTVector velocity = GetPushVelocity(direction, speed);
    for (const auto& [index, object] : manager.m_mapAIObjects) {
        auto* const monster = AsMonster(object);
        if (!monster || !monster->m_bAlive || monster->m_Body.bKillQueued ||
            monster->m_nStartMoveType == kStartsOnItsPoint)
            continue;
        float distanceSqr = 0;
        if (!IsMet(monster->m_Body, position, velocity, kVehicleRadius, distanceSqr)) continue;
        manager.QueueBodyKill(monster, player);
        // Keeps the next call from queueing the same monster again.
        monster->m_Body.bKillQueued = true;
        monster->m_bRuleActive = false;
    }
}
