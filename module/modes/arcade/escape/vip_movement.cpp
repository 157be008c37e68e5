// How the VIP walks: along the corners of a way over the navigation mesh.
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/arcade/escape/vip.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/ai.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kBodyHeight = 140;  // above the ground
constexpr float kAcceleration = 1500;
constexpr float kWalkingRate = 0.65f;
constexpr float kSharpTurn = InRadians(10);
constexpr float kSlowAfterTurn = 0.1f;
constexpr float kTurnTime = 0.1f;  // seconds

}  // namespace

// False when there is no way. From ResetPath on the old way is gone as well, so after a failed
// search he has none.
bool AIVipServerObject::MoveTo(const LTVector& place, VipMoveMode mode) {
    NavMeshManager* const navigation = GetNavigationManager();
    if (!navigation) return false;
    ResetPath();
    if (!navigation->FindStraightPath(GetPosition(), place, m_nNavSlot, 1, {}, {}) ||
        !navigation->GetSearchFlagA(m_nNavSlot))
        return false;
    const Sample_SoloMeshSimple* const mesh = navigation->GetSample(m_nNavSlot);
    for (std::size_t i = 0; i < navigation->resultPoints.size(); ++i) {
        LTVector point = navigation->resultPoints[i];
        // Points and link vectors share the index i. Where the group isn't usable, the point is
        // moved along its link vector by a body height; elsewhere a point equal to the last one
        // kept is left out, as it would give a step without direction.
        if (mesh && !mesh->IsGroupUsable(static_cast<int>(i)))
            point += navigation->linkVectors[i] * (kBodyHeight * RuleHook_GetRacingFactor63());
        else if (!m_Path.empty() && m_Path.back() == point)
            continue;
        m_Path.push_back(point);
    }
    if (m_Path.empty()) return false;
    // Point 0 is where he starts, so he heads for point 1. With a single point the index is
    // already at the end, and the next UpdateMovement clears the path.
    m_nPathIndex = 1;
    SetMoveMode(mode);
    if (m_Path.size() > 1) FaceTowards(m_Path[1]);
    return true;
}

void AIVipServerObject::ResetPath() {
    m_vVelocity = m_vCourse = m_vFacing = {};
    // He sets off at full speed. Speeding up matters only after a sharp turn.
    m_fSpeed = m_fMaxSpeed;
    m_Path.clear();
    m_nPathIndex = 0;
}

void AIVipServerObject::SetMoveMode(VipMoveMode mode) {
    // The animation starts only when the mode changes, so a new path while walking doesn't restart
    // it.
    if (std::exchange(m_eMoveMode, mode) != mode) SetAnimation(mode == kVipWalks ? m_nWalkAnimation : kVipIdle);
}

float AIVipServerObject::GetWalkingSpeed() const {
    // A speed of 400 becomes 260 when walking, and 234 with a weapon whose penalty is 0.1, before
    // the hook's factor.
    const float speed = m_eMoveMode == kVipWalks ? m_fSpeed * kWalkingRate : m_fSpeed;
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    return (weapon ? speed * (1 - weapon->MoveSpeedPenalty) : speed) * RuleHook_GetRacingFactor63();
}

void AIVipServerObject::UpdateMovement(float seconds) {
    if (m_eMoveMode == kVipStill) return;
    m_fSpeed = std::min(m_fSpeed + seconds * kAcceleration, m_fMaxSpeed);
    // Index 0 means no path. Past the last point the path is cleared, which tells the escape state
    // to give him the next place.
    if (m_nPathIndex > 0 && m_nPathIndex < m_Path.size())
        Step(seconds);
    else if (HasPath())
        ResetPath();
    StandOnGround();
    SendPosVelocity({});
}

void AIVipServerObject::Step(float seconds) {
    const LTVector from = GetPosition(), &point = m_Path[m_nPathIndex];
    const LTVector way = WayOverGround(from, point), direction = Normalized(way);
    if (way != LTVector{}) {
        // A turn of more than 10 degrees cuts the speed to a tenth: 400 drops to 40, and at 1500 a
        // second it takes 0.24 seconds to come back.
        if (m_vCourse != LTVector{} && AngleBetween(direction, m_vCourse) > kSharpTurn) m_fSpeed *= kSlowAfterTurn;
        m_vCourse = direction;
    }
    m_vVelocity = direction * GetWalkingSpeed();

    const LTVector step = m_vVelocity * seconds;
    // If what is left is no longer than this step, he is put right on the corner instead of beyond
    // it. He keeps his height, which StandOnGround corrects afterwards.
    const bool arrives = VectorLengthSqr(way) <= VectorLengthSqr(step);
    const LTVector to = arrives ? LTVector{point.x, from.y, point.z} : from + step;
    g_pServer->SetPosition(m_hObject, to);
    // While the step goes the way he faces, the corner stays the same. That includes the step that
    // reaches it, so the change comes one update later, when the step is zero.
    if (DotProduct3(m_vFacing, to - from) > 0) return;
    if (++m_nPathIndex < m_Path.size()) FaceTowards(m_Path[m_nPathIndex]);  // he has arrived, or gone past it
}

void AIVipServerObject::StandOnGround() {
    // The ray starts one body height above him, and he is put one body height above what it hits:
    // with a factor of 1 and ground at 50, his height is 190. Without a hit he stays as he is.
    const LTVector up{0, kBodyHeight * RuleHook_GetRacingFactor63(), 0};
    if (const auto ground = g_pServer->CastRay(GetPosition() + up, {0, -1, 0}, kCastIgnoreNonSolid))
        g_pServer->SetPosition(m_hObject, ground->point + up);
}

void AIVipServerObject::FaceTowards(const LTVector& point) {
    const LTVector way = WayOverGround(GetPosition(), point);
    // A point right above or below gives no direction, so he keeps his facing.
    if (way == LTVector{}) return;
    // The facing changes at once and steers Step, while the visible rotation follows in
    // UpdateTurn. Fire refuses until that is finished.
    m_vFacing = Normalized(way);
    m_bTurning = true;
    m_fTurnTime = 0;
    m_rTurnStart = m_rRotation;
    m_rTurnEnd = MakeRotationFromForwardUp(m_vFacing);
}

void AIVipServerObject::UpdateTurn(float seconds) {
    if (!m_bTurning) return;
    m_fTurnTime += seconds;
    m_bTurning = m_fTurnTime < kTurnTime;
    // The last update takes the end rotation itself, so the share never goes over 1. After 0.04 of
    // 0.1 seconds it is 0.4.
    m_rRotation = m_bTurning ? QuaternionSlerp(m_rTurnStart, m_rTurnEnd, m_fTurnTime / kTurnTime) : m_rTurnEnd;
    g_pServer->SetRotation(m_hObject, m_rRotation);
}

void AIVipServerObject::SendPosVelocity(HCLIENT client) const {
    LTVector place;
    g_pServer->GetPosition(m_hObject, place);
    const EulerAngles angles = QuaternionToEuler(m_rRotation);
    SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_POS_VELOCITY,
                      GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_POS_VELOCITY{.m_vPosition = place,
                                                                       .m_vVelocity = m_vVelocity,
                                                                       .m_vDirection = {angles.pitch, angles.yaw, 0},
                                                                       .m_nAIIndex = m_nAIIndex}),
                 client);
}
