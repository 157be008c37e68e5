// How a bot gets about.
#include "ai/path_tools.h"
#include "bots/aim.h"
#include "bots/animation.h"
#include "bots/bot.h"
#include "bots/bot_path_point.h"
#include "bots/bot_path_script.h"
#include "bots/controller.h"
#include "bots/jump.h"
#include "bots/map_info.h"
#include "bots/other_bots.h"
#include "bots/path_util.h"
#include "data/weapon_bute.h"
#include "nav/nav_mesh_manager.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/random.h"

#include <algorithm>

namespace {

constexpr unsigned kMesh = 0;
// A squared length below this counts as no direction: SetPathIndex leaves such a way unnormalized,
// and HasReached then goes by nearness instead.
constexpr float kNoWay = 1e-11f;  // squared

bool IsSlow(BotStance stance) { return stance == BotStance::Walk || stance == BotStance::CrouchWalk; }

// The flight of a jump link between two path keys. Key -1 marks a point without a link, so it
// gives none, and neither do two keys for which the meshes have no link.
std::optional<BotFlight> FindFlight(int fromKey, int toKey) {
    BotFlight flight;
    NavMeshManager* const meshes = fromKey != -1 && toKey != -1 ? GetNavigationManager() : nullptr;
    if (!meshes || !meshes->GetLinkInfo(fromKey, toKey, flight.speed, flight.gravity, flight.angle, flight.time,
                                        flight.rate, kMesh))
        return {};
    return flight;
}

}  // namespace

// ---- Stance and speed

void AIServerObject_Bot::SetMoveStance(BotStance stance, bool force) {
    // In the air a new stance is just noted, and OnJumpLanded puts it on by force. A running bot
    // told to walk in mid-jump keeps Run in m_eStanceBeforeJump, and with it the speed from
    // GetMoveSpeed, and walks once it has landed.
    constexpr float kCrouched = -40;
    if (!IsAlive() || (!force && stance == m_Walk.m_eStance)) return;
    const bool jumps = m_Walk.m_eStance == BotStance::Jump;
    if (stance != BotStance::Jump) {
        m_Walk.m_eRequestedStance = stance;
        if (!jumps) m_Walk.m_eStanceBeforeJump = stance;
    }
    if (jumps && !force) return;  // it follows when the bot has landed
    m_Walk.m_eStance = stance;
    m_Walk.m_fHeightOffset = IsCrouching() ? kCrouched : 0;
    if (GetAnimation()) ShowStance(force);
}

void AIServerObject_Bot::ShowStance(bool force) {
    BotAnimationController* const animation = GetAnimation();
    const BotStance stance = m_Walk.m_eStance;
    switch (stance) {
        case BotStance::Run:
        case BotStance::Walk:
        case BotStance::CrouchWalk: animation->PlayMove(BotDirection::Forwards, IsCrouching(), IsSlow(stance)); break;
        case BotStance::Stand:
        case BotStance::Crouch: animation->PlayIdle(IsCrouching(), force); break;
        case BotStance::Jump: animation->PlayJumpOrCrouch(false); break;
        case BotStance::None: break;
    }
}

// In a jump the stance before it counts. A speed of 400 becomes 400 * 0.65 = 260 at a walk, and
// 247 with a weapon penalty of 0.05.
float AIServerObject_Bot::GetMoveSpeed(float speed) const {
    constexpr float kSlow = 0.65f;
    const BotStance stance = m_Walk.m_eStance == BotStance::Jump ? m_Walk.m_eStanceBeforeJump : m_Walk.m_eStance;
    return speed * (IsSlow(stance) ? kSlow : 1) * GetWeaponSpeedFactor();
}

// The primary gun counts even while another weapon is in hand.
float AIServerObject_Bot::GetWeaponSpeedFactor() const {
    const WeaponBute* const weapon = GetWeaponBute(m_anWeaponItem[kTargetSlotPrimary]);
    return weapon ? 1 - weapon->MoveSpeedPenalty : 1;
}

void AIServerObject_Bot::UpdateWalkAnimation() {
    const float forwards = GetForwardsCosine();
    const BotStance stance = m_Walk.m_eStance;
    const LTVector way = Normalized(WayOverGround({}, m_Walk.m_vVelocity));
    if (!IsAlive() || !GetAnimation() || way == LTVector{}) return;
    LTRotation rotation;
    g_pServer->GetRotation(m_hObject, rotation);
    // The body may face elsewhere than it walks. With a limit of 0.7, a cosine of 0.7 or more is
    // forwards, -0.7 or less is backwards, and what lies between is a step to the right or left.
    const float ahead = DotProduct3(way, GetRotationForward(rotation));
    BotDirection direction = BotDirection::Forwards;
    if (ahead <= -forwards) {
        direction = BotDirection::Backwards;
    } else if (ahead < forwards) {
        direction = DotProduct3(way, GetRotationRight(rotation)) > 0 ? BotDirection::Right : BotDirection::Left;
    }
    GetAnimation()->PlayMove(direction, IsCrouching(), IsSlow(stance));
}

// ---- Where it wants to go

std::optional<LTVector> AIServerObject_Bot::RequestPath(int pathPoint, BotStance stance) {
    if (!IsAlive()) return {};
    if (pathPoint == -1) {
        g_pServer->Print(PrintLevel::Information,
                         "[Bot] AIServerObject_Bot::RequestPath() -> nTargetPathIndexm_nPathIndex_Target == "
                         "def_ABPathPointLinkNone");
        return {};
    }
    m_Walk.m_nPreviousTargetPoint = std::exchange(m_Walk.m_nTargetPoint, pathPoint);
    const ABMapInfo& map = ABMapInfo::GetInstance();
    BotMovePath& path = m_Walk.m_Path;
    path.Clear();
    // A way from the path file joins two script points, so it is taken just for a bot that is on
    // the script's path and has a previous point. Others get a way over the mesh from where they
    // stand; for an unknown point the path stays empty and StartOnPath returns nothing.
    const bool isKnown = m_Walk.m_bOnPath && m_Walk.m_nPreviousTargetPoint != -1 &&
                         map.GetFilePath(m_Walk.m_nPreviousTargetPoint, pathPoint, &path) && path.points.size() > 1;
    if (!isKnown) {
        path.Clear();
        if (const AIBotPathPointData* const point = AIBotPathScriptManager::FindPathPoint(pathPoint))
            map.FindNavPath(GetPosition(), point->position, &path);
    }
    return StartOnPath(stance);
}

std::optional<LTVector> AIServerObject_Bot::RequestPathToPosition(const LTVector& position, BotStance stance) {
    // A way with a jump link ahead, or one that is in mid-flight, isn't replaced: the jump would
    // lose the point it heads for.
    if (HasLinkAhead() || (GetCurrentPoint() && !GetJump()->IsOnLand())) return {};
    const LTVector goal = position;  // it may be a point of the old way
    m_Walk.m_Path.Clear();
    ABMapInfo::GetInstance().FindNavPath(GetPosition(), goal, &m_Walk.m_Path);
    if (m_Walk.m_Path.points.size() > 1) SetOnPath(false);
    return StartOnPath(stance);
}

LTVector AIServerObject_Bot::RunTo(const LTVector& place) {
    return RequestPathToPosition(place, BotStance::Run).value_or(GetPosition());
}

bool AIServerObject_Bot::IsNear(const LTVector& place) {
    constexpr float kNear = 100;
    return HorizontalDistanceSqr(GetPosition(), place) <= kNear * kNear;
}

/// A way that leads nowhere is none.
std::optional<LTVector> AIServerObject_Bot::StartOnPath(BotStance stance) {
    const std::vector<LTVector>& points = m_Walk.m_Path.points;
    // StepAlongPath looks for a way back onto the mesh once per way, and a new way allows it
    // again.
    m_Walk.m_bReplanned = false;
    if (points.size() < 2) {
        DropPath();
        return {};
    }
    const LTVector from = GetPosition(), end = points.back();
    // Point 0 is the start. Points equal to the present position give no direction and are passed
    // over, except the last: for A, A, B from A it begins at 2, for A, A at 1.
    std::size_t first = 1;
    while (first + 1 < points.size() && points[first] == from) ++first;
    SetPathIndex(static_cast<int>(first));
    ChooseFacing(points[first] - from);
    SetMoveStance(stance, false);
    return end;
}

// The index must be 1 or more and within the points, as the key before it is read. The direction
// stays fixed from here on, for HasReached to tell when the point is passed. If the two keys form
// a link, the flight starts at once.
void AIServerObject_Bot::SetPathIndex(int index) {
    const BotMovePath& path = m_Walk.m_Path;
    const auto place = static_cast<std::size_t>(index);
    m_Walk.m_nPathIndex = index;
    m_Walk.m_vMoveDirection = WayOverGround(GetPosition(), path.points[place]);
    if (VectorLengthSqr(m_Walk.m_vMoveDirection) >= kNoWay) Normalize(m_Walk.m_vMoveDirection);
    if (place >= path.pointKeys.size()) return;
    if (const auto flight = FindFlight(path.pointKeys[place - 1], path.pointKeys[place]))
        GetJump()->StartParabola(*flight, path.points[place - 1], path.points[place]);
}

// Index 0 is what GetCurrentPoint takes for no way. Velocity and target are left to the caller.
void AIServerObject_Bot::DropPath() {
    m_Walk.m_Path.Clear();
    m_Walk.m_nPathIndex = 0;
    m_Walk.m_bSideStep = false;
}

// The result points into the path, so it no longer holds after a new request or DropPath.
const LTVector* AIServerObject_Bot::GetCurrentPoint() const {
    const auto index = static_cast<std::size_t>(m_Walk.m_nPathIndex);
    return index > 0 && index < m_Walk.m_Path.points.size() ? &m_Walk.m_Path.points[index] : nullptr;
}

/// From where it is now.
bool AIServerObject_Bot::HasLinkAhead() const {
    const std::vector<int>& keys = m_Walk.m_Path.pointKeys;
    const auto index = static_cast<std::size_t>(m_Walk.m_nPathIndex);
    // Links already passed don't count: with keys 5, 6, -1 the answer is yes at index 1 and no at
    // index 2.
    return index < keys.size() &&
           std::any_of(keys.begin() + m_Walk.m_nPathIndex, keys.end(), [](int key) { return key != -1; });
}

// False means that a jump link lies ahead and nothing was changed, so the bot is still on its way.
bool AIServerObject_Bot::StopMoving(BotStance stance) {
    if (HasLinkAhead()) return false;
    DropPath();
    m_Walk.m_vVelocity = {};
    m_Walk.m_nTargetPoint = -1;
    SetMoveStance(stance, false);
    return true;
}

void AIServerObject_Bot::SetOnPath(bool onPath) {
    m_Walk.m_bOnPath = onPath;
    if (!onPath) m_Walk.m_nTargetPoint = m_Walk.m_nPreviousTargetPoint = -1;
}

// ---- Jumps

void AIServerObject_Bot::JumpToCurrentPoint() {
    if (GetJump()) GetJump()->JumpTowardGoal();
}

void AIServerObject_Bot::JumpToPathPoint(int pathPoint) {
    const AIBotPathPointData* const point = AIBotPathScriptManager::FindPathPoint(pathPoint);
    if (!point || !GetJump() || !GetJump()->IsOnLand()) return;
    m_Walk.m_nPreviousTargetPoint = std::exchange(m_Walk.m_nTargetPoint, pathPoint);
    BotMovePath& path = m_Walk.m_Path;
    path.Clear();
    path.points = {GetPosition(), point->position};
    // With keys of -1 SetPathIndex finds no flight of its own, which leaves the jump to
    // JumpAlongLink.
    path.pointKeys = {-1, -1};
    SetPathIndex(1);
    GetJump()->JumpAlongLink(point->position);
}

bool AIServerObject_Bot::IsLinkJumpPending() const { return GetJump() && GetJump()->IsLinkJumpPending(); }

/// Who has fallen off his way looks for another one.
void AIServerObject_Bot::OnJumpLanded() {
    // Read before Land, which ends the jump or fall that this state tells of.
    const bool hasFallen = GetJump()->GetAirState() == BotAirState::OffTheEdge;
    GetJump()->Land();
    // Force is needed since the stance is still Jump, and SetMoveStance would otherwise just note
    // the request.
    SetMoveStance(m_Walk.m_eRequestedStance, true);
    BotMovePath& path = m_Walk.m_Path;
    if (hasFallen) {
        const AIBotPathPointData* const target = AIBotPathScriptManager::FindPathPoint(m_Walk.m_nTargetPoint);
        // The goal is copied before the path is cleared, since it may be the path's own last
        // point. Without one StartOnPath gets an empty path and drops it.
        const std::optional<LTVector> goal = target                   ? std::optional(target->position)
                                             : path.points.size() > 1 ? std::optional(path.points.back())
                                                                      : std::nullopt;
        path.Clear();
        if (goal) ABMapInfo::GetInstance().FindNavPath(GetPosition(), *goal, &path);
        StartOnPath(m_Walk.m_eRequestedStance);
    } else if (const LTVector* const point = GetCurrentPoint()) {
        ChooseFacing(*point - GetPosition());
    }
}

// ---- From frame to frame

void AIServerObject_Bot::UpdateMovement(float seconds) {
    AIBot::JumpController_Bot* const jump = GetJump();
    if (!jump || !IsAlive()) return;
    // In the air the walk is left out and the jump alone goes on. Its update comes after the walk,
    // because a new way found there may begin a flight.
    if (jump->IsOnLand()) {
        FollowPath(seconds);
        UpdateWalkAnimation();
    }
    jump->Update(seconds);
    SendVelocity(GetPosition() + LTVector{0, m_Walk.m_fHeightOffset, 0}, m_Walk.m_vVelocity, false, false, true);
}

void AIServerObject_Bot::FollowPath(float seconds) {
    if (!GetCurrentPoint()) {
        m_Walk.m_vVelocity = {};
    } else if (m_Walk.m_bSideStep) {
        ContinueSideStep(seconds);
    } else {
        StepAlongPath(seconds);
    }
}

/// Who turns back has to slow down first.
void AIServerObject_Bot::SetVelocityToward(const LTVector& point) {
    constexpr float kTurnsBack = -0.866f;  // cosine of 150 degrees
    constexpr float kTurnSpeed = 10;
    const LTVector way = Normalized(WayOverGround(GetPosition(), point));
    if (DotProduct3(way, Normalized(m_Walk.m_vVelocity)) < kTurnsBack) m_Walk.m_fRunSpeed = kTurnSpeed;
    m_Walk.m_vVelocity = way * GetMoveSpeed(m_Walk.m_fRunSpeed);
}

void AIServerObject_Bot::StepAlongPath(float seconds) {
    const ABMapInfo& map = ABMapInfo::GetInstance();
    const LTVector from = GetPosition();
    const auto index = static_cast<std::size_t>(m_Walk.m_nPathIndex);
    const std::vector<int>& keys = m_Walk.m_Path.pointKeys;
    // A link may lead over ground without a mesh, so the mesh tests are left out for it.
    const bool isLink =
        (index < keys.size() && keys[index] != -1) || (GetController() && GetController()->DoingPointJump());
    bool check = !isLink;
    if (check && (!map.IsOnNavMesh(from) || !map.IsOnNavMesh(*GetCurrentPoint()))) {
        // A new way leads back onto the mesh first. Another one each time would never get it over the side of a ramp.
        if (!m_Walk.m_bReplanned) RequestPathToPosition(m_Walk.m_Path.points.back(), BotStance::Run);
        // Set after the request, because StartOnPath clears it.
        m_Walk.m_bReplanned = true;
        if (!GetCurrentPoint() || !GetJump()->IsOnLand()) return;
        // Off the mesh a checked step could be refused, and the bot would not get back onto it.
        check = false;
    }

    const LTVector goal = *GetCurrentPoint();
    SetVelocityToward(goal);
    LTVector to = PredictPosition(seconds, false);
    // A step longer than the rest of the way ends on the point: with 5 units left and a step of 8
    // it goes 5, at its own height.
    if (HorizontalDistanceSqr(from, goal) < HorizontalDistanceSqr(from, to)) to = {goal.x, from.y, goal.z};
    if (check) check = map.IsOnNavMesh(to);

    AIObjectPathUtil::Move move{};
    // ContinueSideStep counts the sides it found taken. After two, this step is allowed to push,
    // and a step that succeeds sets the count back.
    const bool pushes = m_Walk.m_nSidesTaken > 1;
    const LTVector place = m_pPathUtil->GetMovePosition(*this, to, from, move, check, pushes);
    switch (move) {
        case AIObjectPathUtil::Move::Go:
            m_Walk.m_nSidesTaken = 0;
            g_pServer->SetPosition(m_hObject, place);
            break;
        case AIObjectPathUtil::Move::Detour:
            m_Walk.m_bSideStep = true;
            m_Walk.m_vSideStep = place;
            m_Walk.m_vVelocity = {};
            break;
        case AIObjectPathUtil::Move::Refused:
            if (m_Walk.m_Path.points.size() > 2) RequestPathToPosition(m_Walk.m_Path.points.back(), BotStance::Run);
            break;
    }
}

/// Where one side is taken, too, it tries the other one, and then pushes through.
void AIServerObject_Bot::ContinueSideStep(float seconds) {
    SetVelocityToward(m_Walk.m_vSideStep);
    AIObjectPathUtil::Move move{};
    const LTVector place =
        m_pPathUtil->GetMovePosition(*this, PredictPosition(seconds, false), GetPosition(), move, true, false);
    m_Walk.m_vVelocity = {};
    const bool isTaken = move != AIObjectPathUtil::Move::Go;  // by another one, or a wall
    if (isTaken) ++m_Walk.m_nSidesTaken;
    // The first taken side gives a count of 1 and another try, the next gives 2 and hands over to
    // StepAlongPath. The other side is the mirror image: at x = 10 with a side step to 13 it is 7.
    m_Walk.m_bSideStep = isTaken && m_Walk.m_nSidesTaken == 1;
    m_Walk.m_vSideStep = 2 * GetPosition() - m_Walk.m_vSideStep;
    if (move != AIObjectPathUtil::Move::Go) return;
    // The velocity is measured from the present position, so it has to be set before the bot is
    // moved; afterwards the way would be zero.
    SetVelocityToward(place);
    g_pServer->SetPosition(m_hObject, place);
}

LTVector AIServerObject_Bot::PredictPosition(float seconds, bool stopsAtWalls) const {
    constexpr float kLongestStep = 0.3f;
    LTVector from;
    g_pServer->GetPosition(m_hObject, from);
    // A long pause counts as 0.3 s at most, so at a speed of 400 a step stays within 120 units.
    const LTVector to = from + m_Walk.m_vVelocity * std::min(seconds, kLongestStep);
    return stopsAtWalls && IsLevelBetween(from, to) ? from : to;
}

bool AIServerObject_Bot::HasReached(const LTVector& point) const {
    constexpr float kNear = 50, kNearNamed = 150;
    LTVector own;
    g_pServer->GetPosition(m_hObject, own);
    const LTVector way = WayOverGround(own, point);
    // The point is reached once the bot has crossed the line through it at right angles to the
    // way, however far it overshoots. Heading along x for a point at 100, the product is 1 at 99
    // and -4 at 104.
    if (VectorLengthSqr(m_Walk.m_vMoveDirection) > kNoWay) return DotProduct3(m_Walk.m_vMoveDirection, way) <= 0;
    const AIBotPathPointData* const target = AIBotPathScriptManager::FindPathPoint(m_Walk.m_nTargetPoint);
    const float reach = target && !target->name.empty() && GetJump()->IsOnLand() ? kNearNamed : kNear;
    return VectorLengthSqr(way) <= reach * reach;
}

void AIServerObject_Bot::UpdateArrival() {
    AIObjectController_Bot* const controller = GetController();
    if (!controller || IsLinkJumpPending()) return;
    if (const LTVector* const point = GetCurrentPoint()) {
        if (!HasReached(*point)) return;
        const int next = m_Walk.m_nPathIndex + 1;
        if (static_cast<std::size_t>(next) < m_Walk.m_Path.points.size()) {
            SetPathIndex(next);
            ChooseFacing(*GetCurrentPoint() - GetPosition());
            return;
        }
        // A jump begins exactly where the script has it.
        if (controller->IsNextLinkJump() && GetJump()->IsOnLand()) g_pServer->SetPosition(m_hObject, *point);
    }
    // The old path goes first, since the controller may ask for a new one, which a later drop
    // would clear. A bot without a way comes here too, so the controller can send it on. If it
    // still has none, it stands or crouches.
    DropPath();
    controller->OnPathPointReached();
    if (!GetCurrentPoint() && GetJump()->IsOnLand())
        SetMoveStance(IsCrouching() ? BotStance::Crouch : BotStance::Stand, false);
}

void AIServerObject_Bot::ChooseFacing(const LTVector& direction) {
    constexpr int kLooksAhead = 30;  // percent
    if (!GetAim() || !GetController() || !GetJump()->IsOnLand()) return;
    const int team = GetTeamOfSlotIndex(tCharacterIndex);
    const LTVector& enemies = ABMapInfo::GetInstance().GetTeamArea(team).direction;
    // With a grenade in hand and no fight on, it turns to one of the script's grenade points, or
    // else to the side that ThrowGrenade wants it to face.
    if (IsHoldingThrowable() && !IsAIBotAttackState(GetController()->GetCurrentStateKind())) {
        const AIBotPathScript* const script = AIBotPathScriptManager::GetScript();
        const AIBotPathPointData* const point =
            AIBotPathScriptManager::FindPathPoint(script ? script->GetRandomGrenadeAttackPoint(team) : -1);
        GetAim()->LookToward(point ? point->position - GetPosition() : enemies);
        return;
    }
    const AIBotPathPointData* const target = AIBotPathScriptManager::FindPathPoint(m_Walk.m_nTargetPoint);
    const bool looksAround = target && !target->ignoreBotRotation && m_Fight.m_bFreeLook;
    // With free look, a draw of 0 to 29 keeps its eyes on the way and the rest turn them to the
    // enemies' side. Without a known target point it looks along the way.
    GetAim()->LookToward(looksAround && GetRandomInt(0, 100) >= kLooksAhead ? enemies : direction);
}

// ---- Who stands in its way

bool AIServerObject_Bot::IsReachable(const LTVector& from, const LTVector& to, bool check) {
    return !check || IsReachableOnMesh(from, to, kMesh);
}

AIServerObjectBase* AIServerObject_Bot::FindBlockingAIObject(const LTVector& /*from*/, const LTVector& to,
                                                             LTVector& position) {
    // The position is written just when a bot is found, so the result has to be looked at first.
    AIServerObject_Bot* const other = FindBotAt(to, *this);
    if (other) position = other->GetPosition();
    return other;
}

/// A bot that fights makes room for the others at the third time, unless it is on its way anyhow.
void AIServerObject_Bot::OnBlocked(const LTVector& direction) {
    constexpr int kPatience = 3;
    constexpr float kAside = 50;
    if (!GetController() || !IsAIBotAttackState(GetController()->GetCurrentStateKind()) || GetCurrentPoint()) return;
    // The third block sets the count back and sends the bot 50 units aside. The blocks needn't
    // follow closely on one another, as no time limit clears the count here.
    if (++m_Walk.m_nBlocked < kPatience) return;
    m_Walk.m_nBlocked = 0;
    RequestPathToPosition(GetPosition() + kAside * direction, BotStance::Run);
}
