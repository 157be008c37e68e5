// How a monster moves by one step, how fast, and what the clients hear of it. They move it themselves between two
// messages.

#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/monster_notices.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <cmath>

namespace {

// A longer frame counts as this much, so a hitch can't carry a monster far in one step: at a speed
// of 400 it covers 120 at most.
constexpr float kLongestStep = 0.3f;  // seconds
// On a shorter way SetVelocityToward leaves m_vMoveDir as it was.
constexpr float kShortestWay = 0.0001f;
constexpr float kTopSpeedInChain = 2000;
constexpr std::uint32_t kWalkRampTime = 1000;  // ms
constexpr int kStepRetries = 2;

float GetStepTime(HOBJECT object) {
    return std::min(g_pServer->FrameTime(object) * g_pServer->TimeFactor(object), kLongestStep);
}

using Move = AIObjectPathUtil::Move;

void FollowDetour(AIServerObject& monster) {
    const PathStep step{monster};
    LTVector place = step.Toward(monster.m_vDetourPoint);
    const Move move = step.TestAside(place);
    // Speed and flag are both taken away first. TurnAndGoTo gives the speed back if the way is
    // free, and RememberDetour sets the flag again for a further detour. With any other answer the
    // monster stands, and the next MoveStep goes back to its path.
    if (!step.onWallLink) monster.SetVelocityToward(place, 0);
    monster.m_bDetourPending = false;
    if (move == Move::Go) step.TurnAndGoTo(place);
    if (move == Move::Detour) step.RememberDetour(place);
}

/// Tries to get past what stands in the way. False: it stays, and `place` and `move` say why.
bool StepAside(const PathStep& step, LTVector& place, Move& move) {
    // The test gave back the starting place, so there is no side to try. `move` keeps the caller's
    // verdict.
    if (place == step.from) return false;
    for (int i = 0; i < kStepRetries; ++i) {
        // Each try heads for the place the last test came up with, so the second builds on the
        // answer of the first.
        place = step.Toward(place);
        move = step.TestAside(place);
        if (move != Move::Go) continue;
        step.TurnAndGoTo(place);
        return true;
    }
    return false;
}

}  // namespace

LTVector GetEnginePosition(const AIServerObject& monster) {
    LTVector position;
    g_pServer->GetPosition(monster.m_hObject, position);
    return position;
}

// --- One step on a path

LTVector PathStep::Toward(const LTVector& goal) const {
    // This has to come first: GetNextStepPosition works from the velocity set here.
    monster.SetVelocityToward(goal, monster.GetMoveSpeed());
    return monster.GetNextStepPosition();
}

// `place` goes in as the wish and comes out as the place the path tools answer with, while `move`
// tells whether to go there now.
Move PathStep::Test(LTVector& place, bool check) const {
    Move move = Move::Go;
    place = monster.m_pPathUtil->GetMovePosition(monster, place, from, move, check,
                                                 monster.m_bSkillLock || monster.HasLeftMesh());
    return move;
}

Move PathStep::TestAside(LTVector& place) const {
    // On a wall link there is no test, and `place` isn't pulled down to the ground.
    if (onWallLink) return Move::Go;
    place = monster.FindGroundPoint(place, false);
    return Test(place, true);
}

void PathStep::GoTo(const LTVector& place) const {
    g_pServer->SetPosition(monster.m_hObject, place);
    // After SetPosition, so that the grid is brought up to date with the new place.
    if (monster.m_pOwnerManager) monster.m_pOwnerManager->UpdateGridCell(&monster);
}

void PathStep::TurnAndGoTo(const LTVector& place) const {
    // Before the move, because the direction is measured from where the engine has the monster
    // now. Once it stood on `place`, there would be no way left to measure.
    monster.SetVelocityToward(place, monster.GetMoveSpeed());
    GoTo(place);
}

// The next MoveStep or WalkFloor heads for this point before it looks at the path again.
void PathStep::RememberDetour(const LTVector& place) const {
    monster.m_bDetourPending = true;
    monster.m_vDetourPoint = place;
}

// `arrived` means that StepAlongPath has already moved the index on and `place` is the path point
// just reached. A free way keeps the velocity as it is, which then points to the next path point.
void PathStep::Take(LTVector place, bool arrived) const {
    if (onWallLink) return GoTo(place);
    Move move = Test(place, false);
    if (move == Move::Go) return GoTo(place);
    if (!StepAside(*this, place, move)) {
        if (move == Move::Detour) RememberDetour(place);
        monster.SetVelocityToward(place, 0);
    }
    // Reached after a successful side step as well as after a failed one. If the index went from 2
    // to 3 on arrival, it returns to 2 and the monster heads for that point again.
    if (arrived && monster.m_nPathPointIndex > 0) --monster.m_nPathPointIndex;  // it isn't there yet
}

void StartWalkRamp(AIServerObject& monster) {
    // Clearing m_bCanMove below makes this run once per start. StepAlongPath sets it again when
    // the monster halts in range of its target, so the next departure ramps up anew.
    if (!monster.m_bCanMove) return;
    // GetMoveSpeed multiplies by this rate, so outside a chain the monster starts from a
    // standstill.
    monster.m_fAnimRate = 0;
    monster.m_bCanMove = false;
    monster.m_bAnimRateRecover = true;
    TimeController& ramp = *monster.m_pTimer[kWalkRampTimer];
    ramp = {};  // without what the last one has reached
    ramp.Start(kWalkRampTime);
}

// --- Speed

void AIServerObject::SetVelocityToward(const LTVector& point, float speed) {
    const LTVector way = point - GetEnginePosition(*this);
    const LTVector direction = Normalized(way);
    // A speed of 0 stops the monster but keeps its heading, which AnnounceMovement sends to the
    // clients.
    if (speed != 0 && VectorLength(way) > kShortestWay) m_vMoveDir = direction;
    m_vVelocity = direction * (speed * RuleHook_GetRacingFactor63());
}

float AIServerObject::GetMoveSpeed() {
    float speed = m_fMoveSpeed * m_fMoveSpeedRate;
    if (m_bHitSlowed) speed *= m_fHitSlowFactor;
    m_fAnimRate = std::min(m_fAnimRate, 1.0f);
    // Chain walkers have a top speed instead of the ramp, and the slowing factors come after it.
    // With 1500 * 1.5 = 2250 and a slow factor of 0.5, a chain walker gets 2000 and then 1000;
    // another monster at an animation rate of 0.4 gets 900 and then 450.
    speed = WalksInChain(m_eBehaviorState) ? std::min(speed, kTopSpeedInChain) : speed * m_fAnimRate;
    return speed * GetSlowFactor() * m_TimedSpeed.GetFactor();
}

// Only values between 0 and 1 slow it. A 0 counts as no slowing, so this factor can neither freeze
// a monster nor speed it up.
float AIServerObject::GetSlowFactor() const { return m_fSlowFactor > 0 && m_fSlowFactor < 1 ? m_fSlowFactor : 1; }

// --- Steps

LTVector AIServerObject::GetNextStepPosition() { return GetStepFrom(GetEnginePosition(*this), m_vVelocity); }

LTVector AIServerObject::GetStepFrom(const LTVector& position, const LTVector& velocity) {
    return position + velocity * GetStepTime(m_hObject);
}

// Goes straight there, without asking for ground or obstacles.
void AIServerObject::StepToward(const LTVector& point) {
    SetVelocityToward(point, GetMoveSpeed());
    g_pServer->SetPosition(m_hObject, GetNextStepPosition());
}

void AIServerObject::StepTowardAvoiding(const LTVector& point) {
    SetVelocityToward(point, GetMoveSpeed());
    Move move = Move::Go;
    // The place is taken whatever `move` says; no detour is remembered here.
    g_pServer->SetPosition(
        m_hObject, m_pPathUtil->GetMovePosition(*this, GetNextStepPosition(), GetPosition(), move, false, false));
}

bool AIServerObject::StepStartMove() {
    if (!m_pController || m_pController->GetCurrentStateKind() != kAIStateStartMove) return false;
    // The state runs before the path is read, as it may be what gives the monster a path.
    m_pController->Update();
    const LTVector* const point = GetCurrentPathPoint();
    if (!point) return false;
    // Sets only the velocity. The step itself is left to the caller.
    SetVelocityToward(*point, GetMoveSpeed());
    return true;
}

void AIServerObject::MoveStep() {
    // A detour goes first, and the path isn't advanced meanwhile.
    if (m_bDetourPending) return FollowDetour(*this);
    const LTVector from = GetEnginePosition(*this);
    bool arrived = false;
    LTVector place;
    if (!StepAlongPath(arrived, place)) return;
    StartWalkRamp(*this);
    const LTVector* const point = GetCurrentPathPoint();
    // StepAlongPath can return true without a path, for instance when GoToStrikeTarget has already
    // moved the monster.
    if (!point) return;

    const PathStep step{*this, from};
    if (!arrived) {
        // On arrival this is skipped: `place` is then the path point itself, and the monster is
        // put right on it instead of a step beyond.
        place = step.Toward(*point);
        if (!step.onWallLink) place = FindGroundPoint(place, step.hasPrevious);
    }
    step.Take(place, arrived);
}

void AIServerObject::StopMoving() {
    // Also sets the index back to 0, so the next StepAlongPath finds no point and chooses a new
    // way.
    ClearPath();
    m_vVelocity = {};
    m_bMoving = false;
    SetSkillPhase(kLineIdles, true);
}

void AIServerObject::ScheduleNextUpdate() {
    constexpr float kUsual = 0.1f, kShort = 0.05f;          // seconds
    constexpr float kSlowWalker = 300, kFastWalker = 2700;  // cm a second
    float interval = m_bSpawnMoveStarted ? kShort : kUsual;
    if (WalksInChain(m_eBehaviorState)) {
        const float speed = m_bAlive ? std::clamp(m_fMoveSpeed, kSlowWalker, kFastWalker) : kSlowWalker;
        // Faster chain walkers are updated more often: 0.1 s at 300, 0.075 s at 1500, 0.05 s from
        // 2700 on. The clamp keeps the interval between these ends, and a dead one counts as the
        // slowest. This replaces the spawn interval chosen above.
        interval = std::lerp(kUsual, kShort, (speed - kSlowWalker) / (kFastWalker - kSlowWalker));
    }
    g_pServer->SetNextUpdate(m_hObject, interval);
}

// --- What the clients hear

bool EntersNewLeg(AIServerObject& monster) {
    const int index = monster.m_nPathPointIndex;
    if (index <= 0 || index >= monster.GetPathPointCount() || index == monster.m_nLastSentPathIndex) return false;
    // Asking changes the answer: each index is reported once, until the index or this memory
    // changes.
    monster.m_nLastSentPathIndex = index;
    return true;
}

std::optional<AIJump> FindLegJump(const AIServerObject& monster) {
    // The index must lie between 1 and the last point, as EntersNewLeg has checked; the leg runs
    // from the point before it.
    const auto place = static_cast<std::size_t>(monster.m_nPathPointIndex);
    AIJump jump{0, 0, 0, 0, 0, monster.m_vecPathPoints[place], monster.m_vecPathPoints[place - 1], monster.m_nAIIndex};
    if (!g_pNavMeshManager->GetLinkInfo(monster.m_vecPathPolys[place - 1], monster.m_vecPathPolys[place], jump.m_fSpeed,
                                        jump.m_fGravity, jump.m_fAngle, jump.m_fFlightTime, jump.m_fClockRate,
                                        static_cast<unsigned>(monster.m_nSearchFlag)))
        return {};
    return jump;
}

void SendMonsterVelocity(AIServerObject& monster, const LTVector& position, const LTVector& velocity,
                         const LTVector& direction) {
    if (!WalksInChain(monster.m_eBehaviorState)) {
        monster.m_bVelocityToggle = !monster.m_bVelocityToggle;  // every second time is enough
        // Starting from false, the first call is dropped and the second sent. Chain walkers skip
        // this and send each time.
        if (monster.m_bVelocityToggle) return;
    }
    SendToClient(Pack(MSG_SC_AIPOSVELOCITY, GAMEPROTO_SC_AIVELOCITY{.m_vPosition = position,
                                                                    .m_vVelocity = velocity,
                                                                    .m_vDirection = direction,
                                                                    .m_nAIIndex = monster.m_nAIIndex}),
                 {});
}

void AIServerObject::AnnounceMovement(const LTVector& position, const LTVector& velocity) {
    if (m_bKnockDead) return;
    if (EntersNewLeg(*this)) {
        SendToClient(Pack(MSG_SC_AI_WALL_NAVI_ROT,
                          GAMEPROTO_SC_AIWALLNAVIROT{
                              .m_vPosition = position,
                              .m_vVelocity = velocity,
                              .m_vDirection = m_vecPathNormals[static_cast<std::size_t>(m_nPathPointIndex)],
                              .m_nAIIndex = m_nAIIndex}),
                     {});
        if (const std::optional<AIJump> jump = FindLegJump(*this)) {
            m_fJumpTimeLeft = jump->m_fFlightTime;
            m_fJumpTimeRate = jump->m_fClockRate;
            m_bWallJumping = true;
            SendToClient(Pack(MSG_SC_AI_WALL_NAVI_JUMP, GAMEPROTO_SC_AIWALLNAVIJUMP{.m_Jump = *jump}), {});
            // The jump message already carries the leg, so no velocity follows it.
            return;
        }
    }
    SendMonsterVelocity(*this, position, velocity, m_vMoveDir);
}

void AIServerObject::ResendVelocity() { AnnounceMovement(GetEnginePosition(*this), m_vVelocity); }

void AIServerObject::StopAndAnnounce() {
    // The current leg counts as sent, so AnnounceMovement sends no turn and can't start the jump
    // again that is ended here.
    m_nLastSentPathIndex = m_nPathPointIndex;
    m_fJumpTimeRate = 1;
    m_fJumpTimeLeft = 0;
    m_bWallJumping = false;
    AnnounceMovement(GetEnginePosition(*this), {});
}

void AIServerObject::BroadcastAnimation(int animation, const LTVector& vector, std::string_view name, bool flag) {
    SendToClient(
        Pack(MSG_SC_AI_ANIMATION, GAMEPROTO_SC_AI_ANIMATION{.m_nAIIndex = m_nAIIndex,
                                                            .m_nAnimation = static_cast<std::uint16_t>(animation),
                                                            .m_vVector = vector,
                                                            .m_Name = name,
                                                            .m_bFlag = flag}),
        {});
}

void AIServerObject::SendDirection(int direction) {
    SendToClient(
        Pack(MSG_SC_AI_DIRECTION,
             GAMEPROTO_SC_AI_DIRECTION{.m_nAIIndex = m_nAIIndex, .m_nDirection = static_cast<std::int8_t>(direction)}),
        {});
}
