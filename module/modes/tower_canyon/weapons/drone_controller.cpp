/*
 * Flies a player's drone and lets it shoot at monsters. Start loads the tuning and sends it up;
 * from then on Update runs the climb, one of five states and the final turn, in that order. It
 * deploys before its owner, sweeps in search of a target, attacks, and follows when the owner has
 * moved on, shooting aside on the way. All states share one flight speed, one target and one
 * attack clock. In the canyon mode walls also block its steps, which the states answer in
 * different ways.
 */
#include "modes/tower_canyon/weapons/drone_controller.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/aimode/ai_mode.h"
#include "modes/defence/defence_weapon.h"
#include "protocol/drones_and_missiles.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace {

// As a step for each update, like m_fSpeed, not for each second.
constexpr float kSlowFlight = 50;

// Keeps the yaw alone, so that the forward direction of the result lies flat.
LTRotation LevelOut(const LTRotation& rotation) { return RotationFromEuler(0, QuaternionToEuler(rotation).yaw, 0); }

/// Shots of that many points, by kind of monster.
float GetDamageRate(int aiKind) {
    float rate = 1;
    CallScriptFunction("Get_AI3DefenceWeapon_DroneDamageRate", aiKind);
    GetScriptFloat("AI3_DroneDamageRate", rate);
    return rate;
}

}  // namespace

CAIDefenceWeapon_DroneNewController::CAIDefenceWeapon_DroneNewController(const CAI2DefenceWeapon& drone, bool isCash)
    : m_Drone(drone), m_bCash(isCash) {}

/// The script has set the values of the drone's grade.
void CAIDefenceWeapon_DroneNewController::LoadTuning() {
    const auto readEngine = [](const char* name, Engine& engine) {
        // "MoveUp" gives Drone_MoveUp_Acceleration, Drone_MoveUp_MaxSpeed and
        // Drone_MoveUp_BreakGapPoint.
        const std::string prefix = std::string("Drone_") + name;
        ReadScriptValues({{prefix + "_Acceleration", &engine.acceleration, 0},
                          {prefix + "_MaxSpeed", &engine.maxSpeed, 0},
                          {prefix + "_BreakGapPoint", &engine.brakeGap, 0, kCentimetres}});
    };
    readEngine("MoveUp", m_Rise);
    readEngine("MoveForward", m_Advance);
    readEngine("TraceOwner", m_Trace);
    float damage = 0;  // in a second
    ReadScriptValues({{"Drone_PlayerGapDistance", &m_fOwnerGap, 0, kCentimetres},
                      {"Drone_PlayerGap_MaxHeight", &m_fOwnerHeight, 0, kCentimetres},
                      {"Drone_Attack_Interval", &m_fAttackInterval, 0},
                      {"Drone_Attack_MinRange", &m_fMinRange, 0, kCentimetres},
                      {"Drone_Attack_SideAngle", &m_fAheadAngle, 0},
                      {"Val_AI3DefenceWeaponDroneDamage", &damage, 0},
                      {"Val_AI3DefenceWeaponDroneRange", &m_fRange, 0, kCentimetres},
                      {"Drone_Search_TraceOwner_ChangeDelayTime", &m_fFollowDelay, 0},
                      {"Drone_SearchState_MaxAngle", &m_fSweepAngle, 0},
                      {"Drone_Searchtate_IdleTime", &m_fSweepTime, 0}});
    // Turns damage in a second into damage in a shot: 120 at an interval of 0.25 makes 30. The
    // interval must have been read by then.
    m_fDamage = damage * m_fAttackInterval;
}

void CAIDefenceWeapon_DroneNewController::Start() {
    // Comes first, because the goal of the deployment is measured with m_fOwnerGap.
    LoadTuning();
    if (CCharacter* const owner = FindCharacterById(m_Drone.m_hOwner)) ClimbAbove(*owner);
    ChangeState(kDeploy);
}

/// Without its owner it stays where it is.
void CAIDefenceWeapon_DroneNewController::Update(float seconds) {
    // Zero means ready to fire, and at zero the clock stands still. It runs before the owner is
    // looked up, so a drone without one still gets ready.
    if (m_fAttackTime > 0 && (m_fAttackTime += seconds) > m_fAttackInterval) m_fAttackTime = 0;
    CCharacter* const owner = FindCharacterById(m_Drone.m_hOwner);
    if (!owner || !IsLiving(*owner)) return;
    m_fStateTime += seconds;
    // Runs before the state, since the end of a climb may change it. The steps below then keep the
    // new height.
    Climb(seconds);
    switch (m_eState) {
        case kDeploy: Deploy(seconds); break;
        case kSearch: Search(*owner, seconds); break;
        case kAttack: Attack(*owner, seconds); break;
        case kFollow: Follow(*owner, seconds); break;
        case kFollowAttack: FollowAttack(*owner, seconds); break;
    }
    // Comes last, so that it turns towards a target found in this very update.
    Face();
}

void CAIDefenceWeapon_DroneNewController::ChangeState(State state) {
    if (state == m_eState) return;
    m_eState = state;
    m_fStateTime = 0;
    // Forgets the target only if a shot at it was announced. A target just found by Search hasn't
    // been fired at, and so reaches Attack through here.
    StopFire();
    CCharacter* const owner = FindCharacterById(m_Drone.m_hOwner);
    // The state is already set, so the inner call isn't stopped by the check at the top. The
    // clients hear of kFollow alone.
    if (state == kFollowAttack && !KeepTarget()) return ChangeState(kFollow);
    // Fixed once; the goal doesn't move along with the owner during the deployment.
    if (state == kDeploy && owner) m_vGoal = GetStartPoint(*owner);
    if (state == kSearch) m_fSweep = 0;
    // The owner may have changed height since the last climb, so the canyon gets a new goal for
    // it.
    if (IsOneOf(state, kSearch, kFollow) && owner && MindsWalls()) ClimbAbove(*owner);
    SendToClient(Pack(MSG_SC_AIMODE_DEFENCEWEAPON_DRONE_CHANGE_STATE,
                      GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_CHANGE_STATE{
                          .m_hDrone = m_Drone.m_hObject,
                          .m_nOwner = static_cast<std::uint8_t>(m_Drone.m_nOwnerIndex),
                          .m_nState = state}),
                 {});
}

// --- Each state

void CAIDefenceWeapon_DroneNewController::Deploy(float seconds) {
    constexpr float kTurn = 0.1f;
    const Step step = PlanStep(m_vGoal, m_Advance, kSlowFlight, seconds);
    TurnTo(step.place, kTurn);
    // Behind a wall it stays and keeps trying. In the canyon the end of the climb also leads to
    // kSearch, through EndClimb.
    if (TakeStep(step) && step.arrives) ChangeState(kSearch);
}

void CAIDefenceWeapon_DroneNewController::Search(CCharacter& owner, float seconds) {
    constexpr float kSlack = 10;
    // The slack keeps the ends of the sweep from counting as out of place: with a sweep of 45
    // degrees, 55 are allowed.
    if (m_fStateTime > m_fFollowDelay && !IsInPlace(owner, kSlack)) return ChangeState(kFollow);
    Sweep(owner, seconds);
    if (SearchTarget(false)) ChangeState(kAttack);
}

/// To and fro on an arc around its owner. It turns back at a wall.
void CAIDefenceWeapon_DroneNewController::Sweep(CCharacter& owner, float seconds) {
    // The position on the arc runs from -1 to 1, so a whole crossing covers 2. With a time of 4
    // seconds, an update of 0.1 moves it by 0.05. A time of zero jumps from end to end.
    const float before = m_fSweep, way = m_fSweepTime > 0 ? 2 * seconds / m_fSweepTime : 2;
    m_fSweep = std::clamp(m_fSweep + m_fSweepSide * way, -1.0f, 1.0f);
    // At an end the side is set to the opposite one: at 1 it becomes -1.
    if (std::abs(m_fSweep) >= 1) m_fSweepSide = -m_fSweep;

    LTRotation rotation = LevelOut(owner.m_rRotation);
    RotateAroundAxis(rotation, {0, 1, 0}, m_fSweep * InRadians(m_fSweepAngle));
    const LTVector place = GetPlace(), centre = owner.GetPosition();
    // Keeps its present distance from the owner, so the sweep itself neither nears nor leaves him.
    LTVector next = centre + GetRotationForward(rotation) * HorizontalDistance(centre, place);
    next.y = place.y;
    g_pServer->SetRotation(m_Drone.m_hObject, rotation);
    if (TakeStep({next}) || std::abs(m_fSweep) >= 1) return;
    // Blocked in mid-arc: the position goes back to where the drone really is, and the next update
    // tries the other way. At an end the side was already turned above, and turning it again would
    // undo that.
    m_fSweep = before;
    m_fSweepSide = -m_fSweepSide;
}

void CAIDefenceWeapon_DroneNewController::Attack(CCharacter& owner, float seconds) {
    // No slack here, so an attack is given up for following sooner than a search is.
    if (!IsInPlace(owner, 0)) return ChangeState(kFollowAttack);
    AIServerObject* target = KeepTarget();
    if (target) Approach(owner, *target, seconds);
    // Waits until Approach and Face have turned it to within m_fAheadAngle of the target.
    if (target && !IsAhead(*target)) return StopFire();
    // A lost target is replaced in the same update. It goes back to searching when none is in
    // reach.
    if (!target) target = SearchTarget(false);
    if (!target) return ChangeState(kSearch);
    Shoot(owner, *target, seconds);
}

void CAIDefenceWeapon_DroneNewController::Follow(CCharacter& owner, float seconds) {
    constexpr float kTurn = 0.3f;
    if (MindsWalls()) ClimbAbove(owner);
    const Step step = PlanStep(GetStartPoint(owner), m_Trace, kSlowFlight, seconds);
    TurnTo(owner.GetPosition(), kTurn);
    // Caught behind a wall, it is set down at its owner and deploys again.
    if (!TakeStep(step)) return Warp(owner);
    if (step.arrives) return ChangeState(kSearch);
    AIServerObject* const target = KeepTarget();
    // It faces its owner on the way, so it keeps a target off to the side and otherwise looks for
    // another such one. With none, the fire stops.
    ShootAside(owner, target && !IsAhead(*target) ? target : SearchTarget(true), seconds);
}

/// Not for long: its target may live on while its owner is far away.
void CAIDefenceWeapon_DroneNewController::FollowAttack(CCharacter& owner, float seconds) {
    AIServerObject* const target = KeepTarget();
    if (target) Approach(owner, *target, seconds);
    if (!target || IsAhead(*target) || m_fStateTime > m_fFollowDelay) return ChangeState(kFollow);
    ShootAside(owner, target, seconds);
}

// --- How it moves

float CAIDefenceWeapon_DroneNewController::Engine::Accelerate(float speed, bool goesOn, float seconds) const {
    constexpr float kSlowest = 1;
    // Speeds here are ways for one update, so acceleration enters with the time squared: 800 at
    // 0.05 seconds changes the speed by 1, from 10 to 11 or to 9.
    const float change = acceleration * seconds * seconds / 2;
    // Braking stops at the slowest speed, so that a drone near its goal still gets there.
    return goesOn ? std::min(speed + change, maxSpeed) : std::max(speed - change, kSlowest);
}

/// It never sinks, except in the canyon, when its owner is far below.
void CAIDefenceWeapon_DroneNewController::Climb(float seconds) {
    if (!m_Height) return;
    LTVector place = GetPlace();
    const float gap = *m_Height - place.y;
    // Measured against the height it is to reach: with an owner height of 400 it stays at 600 for
    // a goal of 300, but sinks from 900.
    const bool sinks = MindsWalls() && -gap > m_fOwnerHeight;
    if (gap <= 0 && !sinks) return EndClimb();
    m_fClimbSpeed = m_Rise.Accelerate(m_fClimbSpeed, gap > m_Rise.brakeGap, seconds);
    // Caps the climb at the goal. When sinking, the goal is the smaller value, so the drone is
    // there in a single update.
    place.y = std::min(place.y + m_fClimbSpeed, *m_Height);
    g_pServer->SetPosition(m_Drone.m_hObject, place);
    if (place.y < *m_Height) return;
    // Clears the goal once it is reached; later updates then return at the top until ClimbAbove is
    // called.
    m_Height.reset();
    EndClimb();
}

void CAIDefenceWeapon_DroneNewController::EndClimb() {
    m_fClimbSpeed = 0;
    // In the canyon the deployment ends with the climb, even if the start point hasn't been
    // reached.
    if (m_eState == kDeploy && MindsWalls()) ChangeState(kSearch);
}

/// Over the ground. Below the slow speed it doesn't brake.
CAIDefenceWeapon_DroneNewController::Step CAIDefenceWeapon_DroneNewController::PlanStep(const LTVector& goal,
                                                                                        const Engine& engine,
                                                                                        float slowSpeed,
                                                                                        float seconds) {
    // The goal is taken at the drone's own height, so height stays the business of Climb.
    const LTVector place = GetPlace(), end{goal.x, place.y, goal.z};
    const float distance = VectorDistance(place, end);
    m_fSpeed = engine.Accelerate(m_fSpeed, distance > engine.brakeGap || m_fSpeed <= slowSpeed, seconds);
    // Being less than the distance also keeps the division from zero. With a speed of 30 and 300
    // to go, the step is a tenth of the way.
    if (m_fSpeed < distance) return {place + (end - place) * (m_fSpeed / distance)};
    // The next flight starts from rest.
    m_fSpeed = 0;
    return {end, true};
}

bool CAIDefenceWeapon_DroneNewController::TakeStep(const Step& step) {
    // Without a step the place stays as it was, and the caller decides: Follow warps, Sweep turns
    // round, Approach waits.
    if (MindsWalls() && IsLevelBetween(GetPlace(), step.place)) return false;
    g_pServer->SetPosition(m_Drone.m_hObject, step.place);
    return true;
}

/// To a quarter of its range, but not too close. Large monsters are near enough as it is.
void CAIDefenceWeapon_DroneNewController::Approach(CCharacter& owner, const AIServerObject& target, float seconds) {
    constexpr float kShare = 0.25f, kTurn = 0.3f;
    const bool isAttack = m_eState == kAttack;
    if (isAttack && target.m_bBlastTest) return;
    LTVector point;
    g_pServer->GetPosition(target.m_hObject, point);
    const LTVector place = GetPlace(), way = Normalized(WayOverGround(point, place));
    const float distance = std::min(HorizontalDistance(place, point), m_fRange * kShare);
    // With a range of 2000 and a minimum of 300, a drone 1500 away heads for 500 from the target,
    // one at 400 keeps its distance, and one at 200 backs off to 300.
    const LTVector goal = point + way * std::max(distance, m_fMinRange);
    // The remaining way serves as the slow speed, so it speeds up rather than brakes as long as a
    // step is shorter than that way.
    const Step step = PlanStep(goal, m_Trace, HorizontalDistance(place, goal), seconds);
    TurnTo(isAttack ? point : owner.GetPosition(), kTurn);
    TakeStep(step);
}

void CAIDefenceWeapon_DroneNewController::TurnTo(const LTVector& point, float share) {
    LTVector way = point - GetPlace();
    // Too close to the point there is no usable direction.
    if (VectorLengthSqr(way) < 1) return;
    g_pServer->SetRotation(m_Drone.m_hObject,
                           QuaternionSlerp(GetRotation(), MakeRotationFromForwardUp(Normalize(way)), share));
}

void CAIDefenceWeapon_DroneNewController::Face() {
    constexpr float kTurn = 0.1f;
    LTVector point;
    if (const AIServerObject* const target = FindLivingMonster(m_nTarget)) {
        g_pServer->GetPosition(target->m_hObject, point);
        TurnTo(point, kTurn);
    } else if (m_eState != kSearch) {
        const LTRotation rotation = GetRotation();
        g_pServer->SetRotation(m_Drone.m_hObject, QuaternionSlerp(rotation, LevelOut(rotation), kTurn));
    }
}

void CAIDefenceWeapon_DroneNewController::Warp(CCharacter& owner) {
    ClimbAbove(owner);
    // Works out the new goal from the owner, so the drone's old place doesn't matter. It also ends
    // the fire before the jump.
    ChangeState(kDeploy);
    const LTVector position = owner.GetPosition();
    SendToClient(
        Pack(MSG_SC_AIMODE_DEFENCEWEAPON_DRONE_WARP,
             GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_WARP{.m_hDrone = m_Drone.m_hObject,
                                                          .m_nOwner = static_cast<std::uint8_t>(m_Drone.m_nOwnerIndex),
                                                          .m_vPosition = position}),
        {});
    g_pServer->SetPosition(m_Drone.m_hObject, position);
    g_pServer->SetRotation(m_Drone.m_hObject, owner.m_rRotation);
}

/// Near its owner, and before him.
bool CAIDefenceWeapon_DroneNewController::IsInPlace(CCharacter& owner, float slack) const {
    constexpr float kMoreGap = 50;
    const LTVector place = GetPlace(), centre = owner.GetPosition();
    // With a gap of 300 it may be up to 350 away, height included. The angle is measured at the
    // owner, from the way he faces.
    return VectorDistance(place, centre) < m_fOwnerGap + kMoreGap &&
           GetAngleTo(LevelOut(owner.m_rRotation), centre, place) <= m_fSweepAngle + slack;
}

LTVector CAIDefenceWeapon_DroneNewController::GetStartPoint(CCharacter& owner) const {
    return owner.GetPosition() + GetRotationForward(LevelOut(owner.m_rRotation)) * m_fOwnerGap;
}

// Decides whether steps are checked for walls, whether the drone may sink, and whether its height
// is renewed while it searches or follows. The line of fire is checked in all modes.
bool CAIDefenceWeapon_DroneNewController::MindsWalls() const { return m_Drone.m_nMode == kModeCanyon; }

LTVector CAIDefenceWeapon_DroneNewController::GetPlace() const {
    LTVector place;
    g_pServer->GetPosition(m_Drone.m_hObject, place);
    return place;
}

LTRotation CAIDefenceWeapon_DroneNewController::GetRotation() const {
    LTRotation rotation;
    g_pServer->GetRotation(m_Drone.m_hObject, rotation);
    return rotation;
}

// --- Whom it shoots

AIServerObject* CAIDefenceWeapon_DroneNewController::KeepTarget() {
    // The target is kept as an index and looked up afresh, so no pointer to a monster outlives an
    // update.
    AIServerObject* const target = FindLivingMonster(m_nTarget);
    if (target && IsInReach(*target)) return target;
    m_nTarget = -1;
    return nullptr;
}

bool CAIDefenceWeapon_DroneNewController::IsInReach(AIServerObject& monster) const {
    if (!IsAttackableAIKind(monster.GetAIKind())) return false;
    const LTVector place = GetPlace(), point = monster.GetPosition();
    // For these monsters their own range test stands in for the minimum distance and the view past
    // walls.
    if (monster.m_bBlastTest) return monster.IsInBlastRange(place, m_fRange);
    const float distance = VectorDistance(place, point);
    return distance >= m_fMinRange && distance <= m_fRange && !IsLevelBetween(place, point);
}

bool CAIDefenceWeapon_DroneNewController::IsAhead(AIServerObject& monster) const {
    return GetAngleTo(GetRotation(), GetPlace(), monster.GetPosition()) <= m_fAheadAngle;
}

AIServerObject* CAIDefenceWeapon_DroneNewController::SearchTarget(bool aside) {
    // Forgotten before the search, so a failed one leaves no target. What was last fired at is
    // kept, and StopFire can still tell the clients.
    m_nTarget = -1;
    if (!g_pAIServerObjectManager) return nullptr;
    std::vector<AIServerObjectBase*> found;
    g_pAIServerObjectManager->FindAIObjectsInSphere(found, GetPlace(), m_fRange, kFindMonsters);
    // Takes the first that fits in the order found, which need not be the nearest.
    for (const AIServerObjectBase* const object : found) {
        AIServerObject* const monster = FindLivingMonster(object->GetAIIndex());
        if (!monster || !IsInReach(*monster) || (aside && IsAhead(*monster))) continue;
        m_nTarget = monster->GetAIIndex();
        return monster;
    }
    return nullptr;
}

void CAIDefenceWeapon_DroneNewController::ShootAside(CCharacter& owner, AIServerObject* target, float seconds) {
    if (target)
        Shoot(owner, *target, seconds);
    else
        StopFire();
}

/// The wait for the next shot runs twice as fast while it has a target. A hit can end the round, and the drone with it.
void CAIDefenceWeapon_DroneNewController::Shoot(CCharacter& owner, AIServerObject& target, float seconds) {
    // The exact comparison works because Update sets the clock to a plain zero.
    const bool fires = m_fAttackTime == 0;
    // Update adds the same seconds again. With an interval of 0.28 and updates of 0.05, the next
    // shot falls in the third update after this one; without a target the drone would be ready in
    // the fifth.
    m_fAttackTime += seconds;
    if (!fires) return;
    // Filled in before the damage is sent, as the target isn't to be touched after that.
    GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE notice{.m_hWeapon = m_Drone.m_hObject,
                                                        .m_nOwner = static_cast<std::uint8_t>(m_Drone.m_nOwnerIndex),
                                                        .m_nTarget = m_nTarget,
                                                        .m_fTargetHeight = target.GetPosition().y};
    // For a cash drone the script isn't asked, and the full damage counts for all kinds.
    const float rate = m_bCash ? 1 : GetDamageRate(target.GetAIKind());
    DamageStruct{.m_vSourcePos = GetPlace(),
                 .m_fDamageAmount = m_fDamage * rate,
                 .m_tWeaponType = static_cast<std::uint16_t>(m_Drone.m_nWeaponId),
                 .m_eDamageType = kDamageShot}
        .Send(owner.m_hObject, target.m_hObject, true);
    // The clients hear of the first shot at a target and not of those that follow: three shots at
    // monster 7 make one message, and a change to monster 9 makes another.
    if (m_Drone.m_bRemoveRequested || std::exchange(m_nFiredAt, notice.m_nTarget) == notice.m_nTarget) return;
    SendToClient(Pack(MSG_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE, notice), {});
}

void CAIDefenceWeapon_DroneNewController::StopFire() {
    // No fire was announced, so there is nothing to take back, and a target not yet shot at is
    // kept.
    if (m_nFiredAt == -1) return;
    m_nTarget = m_nFiredAt = -1;
    SendToClient(Pack(MSG_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE_STOP,
                      GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE_STOP{
                          .m_hDrone = m_Drone.m_hObject, .m_nOwner = static_cast<std::uint8_t>(m_Drone.m_nOwnerIndex)}),
                 {});
}
