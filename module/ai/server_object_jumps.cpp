// How monsters move through the air: from wall to wall, into the level, and along chains of nodes.

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/kinds.h"
#include "ai/level/fly_node.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "nav/flight.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kGravity = 9.8f;
constexpr float kRadiansPerDegree = 3.1415f / 180;
// A way of 1000 is calculated as 990.
constexpr float kJumpReach = 0.99f;  // of the distance
constexpr float kFlySegment = 20, kWanderSegment = 40;
constexpr std::uint32_t kDropTime = 500;  // ms
constexpr std::uint32_t kDespawnSoon = 10;

constexpr std::string_view kFlyName = "M-bonus_fly", kLandName = "M-Land", kWalkName = "M-walk";

float GetFrameTime(HOBJECT object) { return g_pServer->FrameTime(object) * g_pServer->TimeFactor(object); }

bool HasAnimation(const AIServerObject& monster, std::string_view name) {
    return g_pModel->FindAnimation(monster.m_hObject, name) != -1;
}

void PlayMoveAnimation(AIServerObject& monster, int kind) {
    PlayForClients(monster, FindAIAnimation(monster, kind), kind);
}

// Looks at the upper tracker, the one on which the landing animation is played too.
bool IsAnimationOver(const AIServerObject& monster) {
    const ILTModel::Playing playing = g_pModel->NowPlaying(monster.m_hObject, monster.m_nUpperTracker);
    return playing.time >= playing.length;
}

// --- Curves through three points

enum class Loaded { None, Partly, Whole };

/// The next curve begins where this one ends. What is missing stays as it was.
template <class Manager>
Loaded LoadCurve(AIServerObject& monster, Manager* nodes, int start) {
    struct Node {
        LTVector position;
        int index, next;
    };
    // The two managers offer their nodes differently, one through getters and one through fields;
    // this brings both into one form. A missing manager counts as a missing node.
    const auto find = [&](int index) -> std::optional<Node> {
        auto* const node = nodes ? nodes->Find(index) : nullptr;
        if (!node) return {};
        if constexpr (std::is_same_v<Manager, AIFlyNodeManager>)
            return Node{node->GetPosition(), node->GetIndex(), node->GetNextIndex()};
        else
            return Node{node->m_vPosition, node->m_nIndex, node->m_nNextIndex};
    };
    // None means that the start itself is unknown, Partly that the chain ends before a third node.
    // In the chain 1, 2, 3, 4, 5 the first curve takes 1, 2, 3 and the second 3, 4, 5; a third one
    // from 5 finds no successor and is Partly.
    const auto first = find(start);
    if (!first) return Loaded::None;
    monster.m_vCurveP0 = monster.m_vSpawnMoveFrom = first->position;
    const auto second = find(first->next);
    if (!second) return Loaded::Partly;
    monster.m_vCurveP1 = second->position;
    const auto third = find(second->next);
    if (!third) return Loaded::Partly;
    monster.m_vCurveP2 = monster.m_vSpawnMoveTo = third->position;
    // Only a whole curve moves this on, so a failed load can be tried again from the same node.
    monster.m_nNextCurveNodeId = third->index;
    return Loaded::Whole;
}

// A quadratic Bézier curve. It begins in P0 and ends in P2 but is only drawn towards P1: halfway,
// the weights are 0.25, 0.5 and 0.25.
LTVector GetCurvePoint(const AIServerObject& monster, float t) {
    const float rest = 1 - t;
    return monster.m_vCurveP0 * (rest * rest) + monster.m_vCurveP1 * (2 * t * rest) + monster.m_vCurveP2 * (t * t);
}

void SendCurve(const AIServerObject& monster, bool flying) {
    SendToClient(Pack(MSG_SC_FAST_DROP, GAMEPROTO_SC_FAST_DROP{.m_bFlying = flying,
                                                               .m_nAIIndex = monster.m_nAIIndex,
                                                               .m_vStart = monster.m_vCurveP0,
                                                               .m_vEnd = monster.m_vCurveP2,
                                                               .m_vMiddle = monster.m_vCurveP1,
                                                               .m_nKind = 1}),
                 {});
}

// --- The special moves. Each answers whether the monster may also walk in this frame.

bool End(AIServerObject& monster, bool mayWalk) {
    // The answer is handed through, so that a move can end and return in one statement.
    monster.m_eSpecialMove = kSpecialMoveNone;
    monster.m_bSpawnMoveStarted = monster.m_bLandingStarted = false;
    monster.m_pLandingRecord = nullptr;
    return mayWalk;
}

// Called in each frame once the jump's time is over, because AdvanceJump then keeps returning
// nothing. The first call puts the monster on the ground and starts the landing animation, the
// later ones wait for its end. A model without that animation gets through in the first call.
bool Land(AIServerObject& monster) {
    if (!monster.m_bLandingStarted) {
        monster.m_vSpawnMoveTo = monster.FindGroundPoint(monster.m_vSpawnMoveTo, false);
        monster.m_vSpawnMoveFrom = monster.m_vSpawnMoveTo;
        g_pServer->SetPosition(monster.m_hObject, monster.m_vSpawnMoveTo);
        if (const int landing = g_pModel->FindAnimation(monster.m_hObject, kLandName); landing != -1) {
            monster.PlayAnimation(landing, monster.m_nUpperTracker, false, 1);
            monster.BroadcastAnimation(kAnimFlyLand, {}, kLandName);
            monster.m_bLandingStarted = true;
            return false;
        }
    } else if (!IsAnimationOver(monster)) {
        return false;
    }
    End(monster, true);
    monster.BroadcastAnimation(monster.m_eMoveAnim, GetForward(monster));
    return true;
}

bool Jump(AIServerObject& monster) {
    // Taken out at once, so the record starts one jump only; the frames after it go on to
    // AdvanceJump.
    if (const auto record = std::exchange(monster.m_pLandingRecord, nullptr)) {
        // Written as negations so that NaN is turned down as well. The record's speed becomes the
        // rate of the jump's clock, and with a rate of 0 the flight would never end.
        if (!(record->m_fFlightTime > 0) || !(record->m_fSpeed > 0)) {
            g_pServer->Print(PrintLevel::Error, FormatString("no jump from respawn point %d", record->m_nIndex));
            return End(monster, true);
        }
        monster.StartJumpFromRecord(*record);
        if (HasAnimation(monster, kFlyName))
            monster.BroadcastAnimation(kAnimFly, Normalized(record->m_vTarget - record->m_vStart), kFlyName);
        return false;
    }
    const std::optional<LTVector> place = AdvanceJump(monster);
    if (!place) return Land(monster);
    g_pServer->SetPosition(monster.m_hObject, *place);
    return false;
}

void BeginFlight(AIServerObject& monster, std::uint32_t now) {
    monster.m_bSpawnMoveStarted = true;
    monster.m_fSpawnMoveDist = 0;
    // If the load below fails, FlyAlongNodes finds the segment's time used up in the next frame
    // and tries to load again. After a success the time is set to now, and the curve begins at t =
    // 0.
    monster.m_nSpawnMoveTime = now - static_cast<std::uint32_t>(monster.m_nFlySegmentTime);  // over, without a curve
    const int start = monster.m_nNextCurveNodeId;
    if (LoadCurve(monster, g_pAIFlyNodeManager, start) != Loaded::Whole) {
        g_pServer->Print(PrintLevel::Error, FormatString("no way to fly from node %d", start));
        return;
    }
    monster.m_fSpawnMoveLength = kFlySegment;
    monster.BroadcastAnimation(kAnimFly, Normalized(monster.m_vCurveP2 - monster.m_vCurveP0), kFlyName);
    SendCurve(monster, true);
    monster.m_nSpawnMoveTime = now;
}

// The place follows from the time since the curve began, not from speed. Although most answers
// allow walking, m_bSpawnMoveStarted stays set during the flight and keeps UpdateMovement from the
// ordinary steps.
bool FlyAlongNodes(AIServerObject& monster) {
    const std::uint32_t now = g_pServer->Milliseconds();
    if (!monster.m_bSpawnMoveStarted) {
        BeginFlight(monster, now);
        return false;
    }
    const std::uint32_t time = now - monster.m_nSpawnMoveTime;
    // With a segment time of 0 or less the comparison below is never true, so nothing is divided
    // by zero.
    const auto duration = static_cast<std::uint32_t>(std::max(monster.m_nFlySegmentTime, 0));
    if (time < duration) {
        const float t = static_cast<float>(time) / static_cast<float>(duration);
        g_pServer->SetPosition(monster.m_hObject, GetCurvePoint(monster, t));
        return true;
    }
    monster.m_fSpawnMoveDist = 0;
    switch (LoadCurve(monster, g_pAIFlyNodeManager, monster.m_nNextCurveNodeId)) {
        // The flight isn't given up: the monster stays where it is, and the same node is looked
        // for again in the next frame.
        case Loaded::None: return true;
        case Loaded::Whole:
            monster.m_fSpawnMoveLength = kFlySegment;
            SendCurve(monster, true);
            monster.m_nSpawnMoveTime = now;
            return true;
        case Loaded::Partly: break;  // the chain ends here
    }
    // It hangs at the end of the chain with its flight still open, and the load is repeated in
    // each frame.
    if (monster.m_bStayAirborne) return true;
    monster.BroadcastAnimation(kAnimWalk, {}, kWalkName);
    End(monster, true);
    // The same notice with m_bFlying false tells the clients that the flight is over.
    SendCurve(monster, false);
    if (monster.m_bFlyEndAction) monster.StartDespawnTimer(kDespawnSoon);
    return true;
}

bool Drop(AIServerObject& monster) {
    // A copy of the pointer, since End clears the member.
    const auto record = monster.m_pLandingRecord;
    if (!record) return End(monster, true);
    const std::uint32_t now = g_pServer->Milliseconds();
    // This flag marks here that the drop has begun; End resets it for the next move.
    if (!monster.m_bLandingStarted) {
        monster.m_nSpawnMoveTime = now;
        monster.m_bLandingStarted = true;
        // Negative for a fall. From 900 down to 100 it is -800, so after 250 of the 500 ms the
        // monster is 400 below its start, at 500.
        monster.m_fDropHeight = record->m_vTarget.y - record->m_vStart.y;
        g_pServer->SetPosition(monster.m_hObject, record->m_vStart);
        const LTVector ground = monster.FindGroundPoint(record->m_vTarget, false);
        SendToClient(Pack(MSG_SC_FAST_DROP, GAMEPROTO_SC_FAST_DROP{.m_bFlying = true,
                                                                   .m_nAIIndex = monster.m_nAIIndex,
                                                                   .m_vStart = record->m_vStart,
                                                                   .m_vEnd = ground,
                                                                   .m_vMiddle = ground}),
                     {});
        return true;
    }
    const std::uint32_t time = now - monster.m_nSpawnMoveTime;
    if (time < kDropTime) {
        const float way = static_cast<float>(time) / kDropTime * monster.m_fDropHeight;
        // Only the height changes on the way. x and z stay those of the start until the last step
        // sets the target.
        g_pServer->SetPosition(monster.m_hObject, record->m_vStart + LTVector{0, way, 0});
        return false;
    }
    g_pServer->SetPosition(monster.m_hObject, record->m_vTarget);
    return End(monster, false);
}

bool FlyStraight(AIServerObject& monster) {
    if (!monster.m_bLandingStarted) {
        monster.m_nSpawnMoveTime = g_pServer->Milliseconds();
        monster.m_bLandingStarted = true;
    }
    monster.m_fSpawnMoveDist += monster.m_fSpawnMoveSpeed * GetFrameTime(monster.m_hObject);
    // Without a positive speed the way would never be used up, so such a flight ends in its first
    // frame. At the end no further position is set; the monster stays at the last one.
    if (!(monster.m_fSpawnMoveSpeed > 0) || monster.m_fSpawnMoveDist > monster.m_fSpawnMoveLength)
        return End(monster, false);
    const LTVector direction = Normalized(monster.m_vSpawnMoveTo - monster.m_vSpawnMoveFrom);
    g_pServer->SetPosition(monster.m_hObject, monster.m_vSpawnMoveFrom + direction * monster.m_fSpawnMoveDist);
    return true;
}

/// The clients hear of the jump, and the monster waits at its start.
void BeginJump(AIServerObject& monster, const AIJump& jump, const LTRotation& rotation) {
    // A jump has two clocks. This one runs down in UpdateWallJump and picks the animations;
    // m_fSpawnMoveDist runs up in AdvanceJump and gives the place.
    monster.m_fJumpTimeLeft = jump.m_fFlightTime;
    monster.m_fJumpTimeRate = jump.m_fClockRate;
    SendToClient(Pack(MSG_SC_AI_WALL_NAVI_JUMP, GAMEPROTO_SC_AIWALLNAVIJUMP{.m_Jump = jump}), {});
    monster.m_fSpawnMoveDist = 0;
    monster.m_fSpawnMoveSpeed = jump.m_fClockRate;
    monster.m_fJumpAngle = jump.m_fAngle;
    monster.m_fJumpGravity = jump.m_fGravity;
    // For a jump the distance fields hold time: the length is the flight time, the speed the
    // clock's rate. With a rate of 2, a frame of 0.05 s moves the jump on by 0.1.
    monster.m_fSpawnMoveLength = jump.m_fFlightTime;
    monster.m_fJumpSpeed = jump.m_fSpeed;
    monster.m_vSpawnMoveFrom = jump.m_vStart;
    monster.m_vSpawnMoveTo = jump.m_vTarget;
    // Land takes a set flag as a landing under way and would skip the placing on the ground.
    monster.m_bLandingStarted = false;
    monster.m_pLandingRecord = nullptr;
    monster.SetVelocityToward(jump.m_vStart, 0);
    g_pServer->SetPosition(monster.m_hObject, jump.m_vStart);
    g_pServer->SetRotation(monster.m_hObject, rotation);
}

}  // namespace

// Returns the place for this frame, or nothing when the flight time is over; setting the position
// is left to the caller.
std::optional<LTVector> AdvanceJump(AIServerObject& monster) {
    monster.m_fSpawnMoveDist += monster.m_fSpawnMoveSpeed * GetFrameTime(monster.m_hObject);
    if (monster.m_fSpawnMoveDist > monster.m_fSpawnMoveLength) return {};
    // kLevelAngle is a mark for a level start and no real angle, so it must not get into the
    // calculation.
    const float angle = monster.m_fJumpAngle == AeroRespawnInfo::kLevelAngle ? 0 : monster.m_fJumpAngle;
    float way = 0, height = 0;
    GetParabolaPoint(monster.m_fJumpSpeed, angle, monster.m_fSpawnMoveDist, monster.m_fJumpGravity, way, height);
    LTVector direction = monster.m_vSpawnMoveTo - monster.m_vSpawnMoveFrom;
    // `way` is measured along the ground, so the direction has to be horizontal with length 1.
    // Straight up or down the y is kept, as otherwise a zero vector would be normalized; x and z
    // are 0 then, and only the height counts.
    if (direction.x != 0 || direction.z != 0) direction.y = 0;
    Normalize(direction);
    return monster.m_vSpawnMoveFrom + LTVector{direction.x * way, height, direction.z * way};
}

// True lets Update go on to Move in this frame. A monster that isn't spawned yet, or that its
// manager hasn't taken in, is held back, but only if it has a special move to make.
bool AIServerObject::UpdateSpawnMovement() {
    if (m_eSpecialMove == kSpecialMoveNone || !m_bAlive) return true;
    if (!m_bSpawned || (m_pOwnerManager && m_pOwnerManager->IsPendingAdd(this))) return false;
    switch (m_eSpecialMove) {
        case kSpecialMoveJump: return Jump(*this);
        case kSpecialMoveFlyNodes: return FlyAlongNodes(*this);
        case kSpecialMoveDrop: return Drop(*this);
        case kSpecialMoveStraight: return FlyStraight(*this);
        default: return true;
    }
}

void AIServerObject::WallNaviJump(const LTVector& from, const LTVector& to, const LTRotation& rotation, float timeRate,
                                  float degrees) {
    // The mark for a level start is compared before the conversion to radians and passed on
    // unconverted, because AdvanceJump looks for exactly this value.
    const bool isLevel = degrees == AeroRespawnInfo::kLevelAngle;
    const float angle = isLevel ? 0 : degrees * kRadiansPerDegree;
    const float distance = HorizontalDistance(from, to) * kJumpReach;
    float speed = 0;
    // All that can fail comes before the first member is written. A refused jump leaves the
    // monster's current move as it was.
    if (!(timeRate > 0) || !CalcLaunchSpeed(distance, to.y - from.y, kGravity, angle, speed)) return;
    const float time = CalcFlightTime(distance, speed, angle);
    if (time == 0) return;  // it would never land
    m_eSpecialMove = kSpecialMoveJump;
    BeginJump(*this, {speed, kGravity, isLevel ? degrees : angle, time, timeRate, to, from, m_nAIIndex}, rotation);
}

// Jump calls this with the special move already set, so it isn't set here. The angle is taken over
// unconverted: it has to be in radians already, or kLevelAngle.
void AIServerObject::StartJumpFromRecord(const AeroRespawnInfo& jump) {
    BeginJump(*this,
              {jump.m_fLaunchSpeed, jump.m_fGravity, jump.m_fLaunchAngle, jump.m_fFlightTime, jump.m_fSpeed,
               jump.m_vTarget, jump.m_vStart, m_nAIIndex},
              jump.m_rRotation);
    m_nSpawnMoveTime = g_pServer->Milliseconds();
}

void AIServerObject::StartStraightFly(const LTVector& from, const LTVector& to, float speed) {
    m_eSpecialMove = kSpecialMoveStraight;
    m_bLandingStarted = false;
    m_vSpawnMoveFrom = from;
    m_vSpawnMoveTo = to;
    // If both places are the same the length is 0, and the first step forward ends the flight.
    m_fSpawnMoveLength = VectorDistance(from, to);
    m_fSpawnMoveSpeed = speed;
    m_fSpawnMoveDist = 0;
    SendToClient(Pack(MSG_SC_SET_STRAIGHTFLY, GAMEPROTO_SC_SET_STRAIGHTFLY{.m_nAIIndex = m_nAIIndex,
                                                                           .m_fDistance = m_fSpawnMoveLength,
                                                                           .m_fSpeed = speed,
                                                                           .m_vStart = from,
                                                                           .m_vEnd = to}),
                 {});
}

// --- Jumps on the way along walls

void AIServerObject::UpdateWallJump() {
    // Compared with the jump's own clock: at a time rate of 2 the landing animation starts a
    // quarter of a second before the end.
    constexpr float kLandingTime = 0.5f;  // seconds before the end
    m_fJumpTimeLeft -= m_fJumpTimeRate * GetFrameTime(m_hObject);
    if (m_fJumpTimeLeft < 0) {
        m_bWallJumping = false;
        m_nJumpAnimPhase = 0;
        if (m_bBossAnim) m_bBoss = false;
        PlayMoveAnimation(*this, m_eMoveAnim);
        // The jump ends exactly on the current path point, whatever place the last frame had
        // given. A dead monster isn't moved there.
        if (const LTVector* const point = GetCurrentPathPoint(); point && m_bAlive)
            g_pServer->SetPosition(m_hObject, *point);
        return;
    }
    // The phases only go upwards: 0 lasts one frame, 1 until the ready animation is over, 2 until
    // the landing is near, 3 until the time runs out above.
    switch (m_nJumpAnimPhase) {
        case 0: m_nJumpAnimPhase = 1; break;
        case 1:
            PlayMoveAnimation(*this, kAnimJumpReady);
            if (IsAnimationOver(*this)) m_nJumpAnimPhase = 2;
            break;
        case 2:
            if (m_fJumpTimeLeft < kLandingTime) m_nJumpAnimPhase = 3;
            PlayMoveAnimation(*this, kAnimJump);
            break;
        default: PlayMoveAnimation(*this, kAnimJumpLand); break;
    }
}

void AIServerObject::ClearJumpStateWhenIdle() {
    // Both timers must have run out. They are then reset in place, so the pointers to them stay
    // valid.
    if (!m_bAlive || !m_pTimer[kAttackIntervalTimer]->m_bDone || !m_pTimer[kPathRetryTimer]->m_bDone) return;
    *m_pTimer[kAttackIntervalTimer] = *m_pTimer[kPathRetryTimer] = {};
    m_fJumpTimeLeft = 0;
    m_bWallJumping = false;
    m_fJumpTimeRate = 1;
    m_nLastSentPathIndex = 0;
}

// --- Those that wander through the air

void AIServerObject::UpdateWanderingFlight() {
    constexpr std::uint32_t kEffectInterval = 2000;  // ms
    if (!m_bMoving) return;
    const bool isLow = m_nAIKind == kLowFlyerKind;
    const float scale = isLow ? 0.27f : 0.02f, height = isLow ? 0.0f : 3000.0f;
    // Acts as the order to start: it is used up here, and the first curve is loaded from the
    // destination node.
    if (m_bCanMove) {
        m_fAnimRate = 1;
        m_bCanMove = false;
        m_bAnimRateRecover = true;
        // A length of 0 stands for "no curve" and ends the method below until the next order.
        m_fSpawnMoveLength = 0;
        if (LoadCurve(*this, g_pAIMapNodeManager, m_nDestinationKey) == Loaded::Whole) {
            m_fSpawnMoveLength = kWanderSegment;
            m_fSpawnMoveDist = 0;
            SetVelocityToward(m_vCurveP2, 0.1f);
        } else {
            g_pServer->Print(PrintLevel::Error, FormatString("no way to fly from map node %d", m_nDestinationKey));
        }
    }
    if (m_fSpawnMoveLength == 0) return;

    // Unlike the flight along fly nodes, this one goes by speed. At a speed of 200 a low flyer
    // covers 54 per second and ends a segment of 40 in about 0.74 s; the others cover 4 per second
    // and take 10 s.
    m_fSpawnMoveDist += GetFrameTime(m_hObject) * GetMoveSpeed() * scale;
    if (m_fSpawnMoveDist <= kWanderSegment) {
        const float t = m_fSpawnMoveDist / kWanderSegment;
        // The height is added on top of the curve, so all but the low flyers pass 3000 above their
        // nodes.
        g_pServer->SetPosition(m_hObject, GetCurvePoint(*this, t) + LTVector{0, height, 0});
        SetVelocityToward(t == 1 ? m_vCurveP1 : m_vCurveP2, GetMoveSpeed() * scale);
    } else {
        m_fSpawnMoveDist = 0;
        LoadCurve(*this, g_pAIMapNodeManager, m_nNextCurveNodeId);
    }

    const std::uint32_t now = g_pServer->Milliseconds();
    // Here the field times the effect notices, not the curve. 0 means that the clock hasn't
    // started, and the first notice comes more than two seconds after that.
    if (m_nSpawnMoveTime == 0) {
        m_nSpawnMoveTime = now;
        return;
    }
    m_bVelocityToggle = true;
    if (now - m_nSpawnMoveTime <= kEffectInterval) return;
    m_nSpawnMoveTime = now;
    SendToClient(Pack(MSG_SC_WANDERING_EFFECT, GAMEPROTO_SC_WANDERING_EFFECT{.m_nAIIndex = m_nAIIndex}), {});
}
