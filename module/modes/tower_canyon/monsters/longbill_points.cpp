// The places of the level between which the canyon's gunman leaps.
#include "ai/level/sl_node.h"
#include "character/character_mgr.h"
#include "modes/tower_canyon/monsters/common/leaps.h"
#include "modes/tower_canyon/monsters/longbill_controller.h"
#include "modes/tower_canyon/server_object.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>
#include <numbers>

namespace {

// Node numbers come in blocks: 100 to 199 for hiding, 200 to 299 for aimed shots, 300 to 399 for
// the explosive. The leap points start at 4500.
constexpr int kFirstHidingNode = 100;
constexpr float kAboveGround = 300;  ///< where a leap ends: he falls the rest

}  // namespace

// Takes the count from the script and looks up that many consecutive nodes. A missing node keeps
// its entry with exists false, so an index still stands for its number, as hiding entry 7 for node
// 107. Whoever uses a point has to check exists first.
std::vector<WesleyLongbillMind::Point> WesleyLongbillController::FindPoints(const char* countKey, int firstNode) const {
    constexpr int kMost = 100;  // then the numbers of the next kind begin
    int count = 0;
    ReadScriptClassValues(kLongbillScripts, {{countKey, &count, 0}});
    if (count > kMost) PrintLog(PrintLevel::Error, "%s: %s %d is too much", Monster().m_strTypeName, countKey, count);
    // Too large a count is cut to 100 and a negative one gives an empty list.
    std::vector<Point> points(static_cast<std::size_t>(std::clamp(count, 0, kMost)));
    int node = firstNode;
    for (Point& point : points) {
        const HOBJECT object = FindSLNodeHandle(static_cast<std::int16_t>(node++), kSLNodeLight);
        // A point counts as existing only with both position and rotation.
        point.exists = g_pServer->GetPosition(object, point.position) && g_pServer->GetRotation(object, point.rotation);
    }
    if (const auto missing = std::ranges::count(points, false, &Point::exists); missing > 0)
        PrintLog(PrintLevel::Error, "%s: of the %d LightWayPoints from %d on the level lacks %d",
                 Monster().m_strTypeName, points.size(), firstNode, missing);
    return points;
}

void WesleyLongbillController::LoadPoints() {
    constexpr std::size_t kNearCovers = 32;
    m_LeapPoints = FindPoints("PointCountLeapJump", 4500);
    m_SettingC4Points = FindPoints("PointCountSettingC4", 300);
    m_HidePoints = FindPoints("PointCountHide", kFirstHidingNode);
    // Moves each hiding place back against its facing: nodes 100 to 131 by 200, the later ones by
    // 300. A place at z 1000 that faces along z ends at 800. The rotation stays, so he still looks
    // toward the old spot.
    for (std::size_t i = 0; i < m_HidePoints.size(); ++i)
        m_HidePoints[i].position -= GetRotationForward(m_HidePoints[i].rotation) * (i < kNearCovers ? 200.0f : 300.0f);
    m_AimShootingPoints = FindPoints("PointCountAimShooting", 200);
}

/// The nearest one that isn't too near.
std::optional<LTVector> WesleyLongbillController::FindLeapPoint() const {
    // Keeps him from leaping to the point he already stands on or beside. Heights don't count.
    constexpr float kLeast = 300;
    const LTVector from = GetOwnerPosition();
    std::optional<LTVector> nearest;
    float least = 0;
    for (const Point& point : m_LeapPoints) {
        const float distance = HorizontalDistance(point.position, from);
        // With points at 250, 900 and 400 the last one wins: the first is too near, the second is
        // replaced. Of two equally far the earlier stays.
        if (!point.exists || distance <= kLeast || (nearest && distance >= least)) continue;
        nearest = point.position;
        least = distance;
    }
    // The ground is looked for once, for the winner only.
    return nearest ? std::optional(FindGroundBelow(*nearest)) : std::nullopt;
}

/// One from which the players are far enough, counted together.
std::optional<LTVector> WesleyLongbillController::PickHidingPoint() {
    const auto characters =
        std::ranges::count_if(g_pCharacterMgr->GetSlots(), [](auto* one) { return one != nullptr; });
    const auto isFarEnough = [&](const Point& point) {
        float sum = 0;
        ForEachPerson(IsLiving,
                      [&](CCharacter& player) { sum += HorizontalDistance(player.GetPosition(), point.position); });
        // Compares sums instead of dividing. With a least distance of 1000 and two living players,
        // 500 and 1600 give 2100 against 2000 and pass, so one far player can make up for a near
        // one.
        return point.exists && sum >= m_fLeastHidingDistance * static_cast<float>(characters);
    };
    const auto count = std::ranges::count_if(m_HidePoints, isFarEnough);
    if (count == 0) return {};
    // The random number may be exactly 1, which for three places would give 3; the minimum brings
    // that back to 2, the last valid choice.
    auto left = std::min(TruncateToInt32(GetRandomClosed() * static_cast<double>(count)), static_cast<int>(count) - 1);
    const auto chosen =
        std::ranges::find_if(m_HidePoints, [&](const Point& point) { return isFarEnough(point) && left-- == 0; });
    // HidingUpdate turns him by this, so it has to belong to the place returned here.
    m_rHidingRot = chosen->rotation;
    return FindGroundBelow(chosen->position);
}

std::optional<LTVector> WesleyLongbillController::TakeC4Place() {
    // The second point is where the charge goes; ChooseLanding leaps to the first. On failure the
    // place and rotation taken earlier stay as they were.
    if (m_SettingC4Points.size() < 2 || !m_SettingC4Points[1].exists) return {};
    m_vC4Place = FindGroundBelow(m_SettingC4Points[1].position);
    m_rC4Rotation = m_SettingC4Points[1].rotation;
    return m_vC4Place;
}

std::optional<LTVector> WesleyLongbillController::ChooseLanding() {
    const auto above = [](const std::optional<LTVector>& place) {
        return place ? std::optional(*place + LTVector{0, kAboveGround, 0}) : std::nullopt;
    };
    // A plain leap just gets him away, whatever comes next. For any other state the landing
    // depends on what he is to do there, and an empty result makes Launch fail.
    if (GetState() == kLeap) return above(FindLeapPoint());
    switch (m_nNextState) {
        case kSettingC4:
            if (m_SettingC4Points.empty() || !m_SettingC4Points[0].exists) return {};
            // The one landing that is on the ground itself, without the extra 300.
            return FindGroundBelow(m_SettingC4Points[0].position);
        case kHiding: return above(PickHidingPoint());
        case kAimShooting:
            // The index has to be tested before the cast, which would turn -1 into a huge number.
            if (!GetVictim() || m_nAimPointIndex == -1) return {};
            return above(FindGroundBelow(m_AimShootingPoints[static_cast<std::size_t>(m_nAimPointIndex)].position));
        default: return {};
    }
}

/// The higher he has to get, the steeper.
bool WesleyLongbillController::Launch() {
    constexpr float kSteeper = 20, kLeast = 30, kSteep = 70, kSteepest = 85;  // degrees
    const std::optional<LTVector> landing = ChooseLanding();
    // Leaves before he has been turned, so a failed launch doesn't change where he looks.
    if (!landing) return false;
    const LTVector way = Normalized(*landing - GetOwnerPosition());
    const float rise = AngleBetween(way, Normalized({way.x, 0, way.z})) * 180 / std::numbers::pi_v<float>;
    // A slope of 5 degrees gives 25 and is raised to 30, 40 gives 60, and 55 gives 75, which is
    // over 70 and becomes 85.
    const float angle = rise + kSteeper > kSteep ? kSteepest : std::max(rise + kSteeper, kLeast);
    TurnToward(*landing);
    // The direction keeps its vertical part, so his body is pitched along the line to the landing.
    g_pServer->SetRotation(m_pOwnerEx->m_hObject, MakeRotationFromForwardUp(way));
    const int speed = GetState() == kLeap ? m_nLeapSpeed : m_nSkillLeapSpeed;
    // The angle is cut to whole degrees, so 52.7 leaps at 52.
    return Leap(Monster(), *landing, static_cast<float>(speed), std::trunc(angle));
}
