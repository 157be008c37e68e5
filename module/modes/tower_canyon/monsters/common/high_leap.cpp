/*
 * Carries a monster through a leap, one step per update: it rises to an apex, flies along a path
 * at that height, comes down, strikes the players around it and rests. BeginLeap starts it,
 * UpdateLeap calls the method of the present step, and m_eLeap is the state they share. The
 * movement overrides further down read the same state, so that ordinary walking code works in
 * flight and is held back in the other steps. Death in the air hands the body over to the corpse
 * fall.
 */
#include "modes/tower_canyon/monsters/common/high_leap.h"

#include "ai/path_tools.h"
#include "modes/defence/kept_way.h"
#include "modes/tower_canyon/monsters/common/leaps.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "nav/nav_mesh_manager.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"
#include "world/character_box.h"

#include <algorithm>

namespace {

void PlaceAt(AIServerObject& monster, const LTVector& place) { PathStep{monster}.GoTo(place); }

/// 0 to 1.
float GetShare(std::uint32_t start, std::uint32_t duration) {
    return std::min(static_cast<float>(g_pServer->Milliseconds() - start) / static_cast<float>(duration), 1.0f);
}

}  // namespace

void HighLeaper::ReadLeapValues(const std::string& scriptClass, const std::string& prefix) {
    // The scripts give these as whole numbers, so they are read into locals and converted to the
    // units of the float members afterwards.
    int landingRange = 0, range = 0, centreRange = 0;  // whole metres
    const std::vector<ScriptValue> values = {{prefix + "BigleapCoolTime", &m_fLeapPause, 15},
                                             {prefix + "BigleapMoveTime", &m_fLongestFlight, 5},
                                             {prefix + "BigleapDamageRange", &landingRange, 10},
                                             {prefix + "BigleapDamage", &m_fLandingDamage, 60},
                                             {prefix + "BigleapRange", &range, 15},
                                             {prefix + "BigleapGroggy", &m_nKnockDownDamage, 4000},
                                             {prefix + "BigleapGroggyTime", &m_fGroggyTime, 3},
                                             {prefix + "BigleapCenterRange", &centreRange, 20}};
    // An empty class means that the values are read by their prefixed names alone.
    if (scriptClass.empty())
        ReadScriptValues(values);
    else
        ReadScriptClassValues(scriptClass, values);
    m_fLandingRange = static_cast<float>(landingRange) * kCentimetres;
    m_fLeapRange = static_cast<float>(range) * kCentimetres;
    m_fCentreRange = static_cast<float>(centreRange) * kCentimetres;
}

bool HighLeaper::IsNearCentre(const LTVector& place, float margin) const {
    return HorizontalDistance(place, GetShellMapOffset()) <= m_fCentreRange + margin;
}

float HighLeaper::GetRestHeight() const { return GetShellMapOffset().y + m_Style.restHeight; }

// --- The leap

void HighLeaper::Update() {
    // A landing blow or the base update may end this life, so it is asked again after each of them
    // before any member is used.
    const SameLife sameLife(*this);
    if (m_bAlive) {
        UpdateLeap();
        if (!sameLife) return;
        m_LeapPause.Update(g_pServer->Milliseconds());
    }
    WithLife::Update();
    // Outside the branch for the living, because a corpse falls only after death.
    if (sameLife) m_CorpseFall.Update(*this);
}

void HighLeaper::UpdateLeap() {
    switch (m_eLeap) {
        case kOnGround: break;
        case kRises: Rise(); break;
        case kFlies: Fly(); break;
        case kComesDown:
        case kIsKnockedDown: ComeDown(); break;
        case kLiesGroggy:
            if (m_LeapTimer.m_bDone) EnterLeapStep(kGetsUp);
            m_LeapTimer.Update(g_pServer->Milliseconds());
            break;
        case kLands: Strike(); break;
        case kGetsUp: EndLeap(); break;
    }
}

void HighLeaper::EnterLeapStep(LeapStep step) {
    m_eLeap = step;
    TellLeapStep();
}

void HighLeaper::BeginLeap(const LTVector& from) {
    // Set directly and not by EnterLeapStep, so TellLeapStep isn't called for the rise.
    m_eLeap = kRises;
    m_nLeapClock = g_pServer->Milliseconds();
    m_vApex = from + LTVector{0, m_Style.height, 0};
    m_bDetourPending = false;
    m_vVelocity = {};
    StopAndAnnounce();
}

void HighLeaper::Rise() {
    // The height is counted down from the apex. With a height of 1600 and a rise of 1000 ms, after
    // 250 ms it is 1200 below the apex, so 400 up.
    const float share = GetShare(m_nLeapClock, m_Style.riseTime);
    PlaceAt(*this, m_vApex - LTVector{0, m_Style.height * (1 - share), 0});
    if (share < 1) return;
    StopMoving();  // its path lay on the ground
    m_LeapTimer.Start(ToMilliseconds(m_fLongestFlight));
    m_ShortestFlight.Start(ToMilliseconds(m_fShortestFlight));
    // Brought up to date at once, so that a shortest flight of zero needn't hold back the first
    // check in Fly.
    m_ShortestFlight.Update(g_pServer->Milliseconds());  // some need none
    // The state has to change before OnFlightBegins: a path asked for there is laid at the height
    // of the apex only while it flies.
    m_eLeap = kFlies;
    OnFlightBegins();
    TellLeapStep();
}

void HighLeaper::Fly() {
    const std::uint32_t now = g_pServer->Milliseconds();
    const bool isOver = m_LeapTimer.m_bDone, mayEnd = m_ShortestFlight.m_bDone;
    m_LeapTimer.Update(now);
    m_ShortestFlight.Update(now);
    // Players are looked for around the point on the ground below it, not around the monster
    // itself.
    const LTVector below = GetPosition() - LTVector{0, m_Style.height, 0};
    // A player counts only after the shortest flight and before the longest is over; when time
    // runs out it comes down without one.
    const bool isAbovePlayer = !isOver && mayEnd && CountPlayers(IsLiving, [&](CCharacter& player) {
                                                        return IsObjectInSphere(player.m_hObject, below, m_fLeapRange);
                                                    }) > 0;
    OnFlight();
    if (!isAbovePlayer && !isOver) return;
    const LTVector landing = ChooseLanding(isAbovePlayer);
    EnterLeapStep(kComesDown);
    ComeDownAt(landing);
}

// Above a player it stops 300 short of the path point: a point 800 away gives 500, one 400 away
// would give 100 and is raised to 300. Without a player it goes m_fLeapRange toward the point if
// its style lands far ahead, otherwise 300 along its velocity or, standing still, away from the
// apex.
LTVector HighLeaper::ChooseLanding(bool isAbovePlayer) {
    constexpr float kShortest = 300;
    const LTVector position = GetPosition();
    const LTVector* const point = GetCurrentPathPoint();
    float distance = kShortest;
    LTVector way = m_vVelocity != LTVector{} ? m_vVelocity : position - m_vApex;
    if (point && (isAbovePlayer || m_Style.landsFarAhead)) {
        way = *point - position;
        distance = isAbovePlayer ? HorizontalDistance(*point, position) - kShortest : m_fLeapRange;
    }
    way.y = 0;
    // With no direction at all, normalizing would have nothing to work on, so it takes a fixed
    // diagonal.
    if (way == LTVector{}) {
        way = {1, 0, 1};
        distance = kShortest;
    }
    LTVector landing = position + Normalized(way) * std::max(distance, kShortest);
    // The height from which it leapt.
    landing.y = m_vApex.y - m_Style.height;
    return landing;
}

/// Where nobody could stand it lands earlier on its way: it would never come back from there.
void HighLeaper::ComeDownAt(const LTVector& place) {
    constexpr float kTimeRate = 50, kAngle = 10;
    constexpr int kSteps = 10;
    const auto mesh = static_cast<unsigned>(m_nSearchFlag);
    const LTVector foot{0, m_fHoverHeight, 0}, position = GetPosition(), start{position.x, place.y, position.z};
    // Counts tenths of the way. With the place 500 ahead, three failed searches leave 7 and a
    // landing at 350. At 0 it lands straight below, without a search.
    int step = kSteps;
    const auto landing = [&] { return start + (place - start) * (static_cast<float>(step) / kSteps); };
    while (step > 0 && g_pNavMeshManager && !g_pNavMeshManager->FindNearestPoly(landing() - foot, mesh)) --step;
    StopMoving();
    // Kept, because ComeDown puts it on the ground at this place when the jump is over.
    m_vSpawnMoveTo = landing();
    Leap(*this, m_vSpawnMoveTo, kTimeRate, kAngle);
}

void HighLeaper::ComeDown() {
    // While the jump yields a place it only moves there; the rest of the method runs once, at the
    // end.
    if (const auto place = IsLeaping(*this) ? AdvanceJump(*this) : std::nullopt) return PlaceAt(*this, *place);
    m_eSpecialMove = kSpecialMoveNone;
    PlaceAt(*this, FindGroundPoint(m_vSpawnMoveTo, false));
    // An ordinary descent goes on to strike; one that was knocked down lies groggy instead and
    // deals no landing blow.
    if (m_eLeap == kComesDown) return EnterLeapStep(kLands);
    m_bGroggy = true;
    m_LeapTimer.Start(ToMilliseconds(m_fGroggyTime));
    EnterLeapStep(kLiesGroggy);
}

void HighLeaper::Strike() {
    // The strike comes first in the condition, so m_bAlive isn't read when it returns false.
    if (StrikePlayersAround(*this, GetPosition(), m_fLandingRange, {.damage = GetLandingDamage()}) && m_bAlive)
        EnterLeapStep(kGetsUp);
}

void HighLeaper::EndLeap() {
    m_eLeap = kOnGround;
    m_bGroggy = false;
    m_LeapPause.Start(ToMilliseconds(m_fLeapPause));
    OnLeapOver();
}

void HighLeaper::DelayedAttack(AIWeapon* weapon) {
    // A delayed blow that falls due while a skill is in use is dropped, not put off.
    if (!IsUsingSkill()) WithLife::DelayedAttack(weapon);
}

// --- A corpse in the air falls down

void HighLeaper::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    const SameLife sameLife(*this);
    WithLife::OnDeath(killer, blow);
    if (!sameLife) return;
    // The leap is ended at once, but the old step decides whether the body falls. The test relies
    // on the order of the enumerators, so a step added between them changes who falls.
    const LeapStep step = std::exchange(m_eLeap, kOnGround);
    if (step < kRises || step > kLiesGroggy) return;
    LTVector ground = GetPosition();
    ground.y = GetRestHeight();
    m_CorpseFall.Begin(*this, ground);
}

// --- Its way through the air

bool HighLeaper::CanMove() {
    const LTVector* const point = GetCurrentPathPoint();
    // On the ground it may always move, in the steps other than flight never. In flight with a
    // path point, the next step must stay inside the circle around the centre.
    if (m_eLeap != kFlies || !point) return m_eLeap == kOnGround;
    const LTVector position = GetPosition(), way{point->x - position.x, 0, point->z - position.z};
    return IsNearCentre(GetStepFrom(position, Normalized(way) * GetMoveSpeed()));
}

void HighLeaper::SetVelocityToward(const LTVector& point, float speed) {
    WithLife::SetVelocityToward(point, speed);
    // Keeps the flight level, whatever height the point has.
    if (m_eLeap == kFlies) m_vVelocity.y = 0;
}

bool HighLeaper::StepAlongPath(bool& arrived, LTVector& arrivedAt) {
    return CanMove() && WithLife::StepAlongPath(arrived, arrivedAt);
}

void HighLeaper::ResendVelocity() {
    if (!CanMove()) m_vVelocity = {};
    WithLife::ResendVelocity();
}

LTVector HighLeaper::FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found) {
    // In flight the point is returned as it is; otherwise walking code would pull the monster down
    // to the floor.
    return m_eLeap == kFlies ? point : WithLife::FindGroundPoint(point, objectsFirst, found);
}

bool HighLeaper::UpdateSpawnMovement() {
    const bool comesDown = m_eLeap == kComesDown || m_eLeap == kIsKnockedDown;  // by its own steps
    return !comesDown && WithLife::UpdateSpawnMovement();
}

/// Where there is no way it waits: it may be over a place where nobody can stand.
bool HighLeaper::FollowPath(const LTVector& target, bool* reachesTarget) {
    // A way it already has is kept only when the caller doesn't ask whether the target is reached,
    // since that answer needs a new search.
    if (!reachesTarget && HasWayTo(*this, target)) return true;
    NavMeshManager* const meshes = g_pNavMeshManager;
    if (!meshes || !m_hObject || (m_nPathPointIndex > 0 && !IsPathPointUsable(m_nPathPointIndex - 1))) return false;
    LTVector start = GetWayStart(*this);
    // The mesh is searched from the ground, so the height of the flight is taken off the start.
    if (m_eLeap == kFlies) start.y -= m_Style.height;
    DropPath(*this);
    m_nPathPointIndex = 1;
    m_vLegStart = GetPosition();
    m_vLegTarget = target;
    const auto mesh = static_cast<unsigned>(m_nSearchFlag);
    if (!meshes->FindStraightPath(start, target, mesh, m_nPathPointIndex, {}, {})) return false;
    if (reachesTarget) *reachesTarget = meshes->GetSearchFlagA(mesh);
    TakeWay(*this, *meshes);
    if (m_vecPathPoints.empty()) return false;
    // The points found lie on the ground; the usable ones are lifted to the apex, or the path
    // would lead it down.
    if (m_eLeap == kFlies)
        for (int i = 0; i < GetPathPointCount(); ++i)
            if (IsPathPointUsable(i)) m_vecPathPoints[static_cast<std::size_t>(i)].y = m_vApex.y;
    m_bPathFinished = false;
    StartOnPath(*this, target);
    return true;
}
