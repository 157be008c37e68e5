/*
 * Finds flag, jump and cover points by id or by distance, draws a squad's action at a flag point,
 * and turns a pair of flag points into ids or positions to walk. The manager's maps own the
 * points, and the lookups hand out pointers into them, which last until Clear. Flag, jump and
 * cover points ask the path script for their position at each call, while plant points carry their
 * own. GetFlagRoutePositions builds on GetFlagRoute, which builds on CopyFlagPath, and then
 * splices in what GetJumpRoute gives. Load has to fill the maps first; until then the lookups find
 * nothing.
 */
#include "bots/bot_points.h"

#include "bots/bot_path_point.h"
#include "bots/bot_path_script.h"
#include "nav/nav_mesh_manager.h"
#include "shell/math.h"

#include <algorithm>
#include <set>

namespace {

constexpr float kPlantHeight = 500;   // cm over the bomb site
constexpr float kFarthest = 100'000;  // cm to the nearest point
constexpr float kHiddenHeight = 50;   // higher ones can't be seen from below
constexpr int kMostCorners = 10;      // of the way to the nearest flag point
constexpr int kMoveRoll = 80;         // a lower one moves on to a linked point
constexpr int kLinkedWeight = 80, kOtherWeight = 10;

// 0 also stands for no meshes and for no path found, so FindNearestFlagPoint then goes by distance
// and height alone.
int CountNavPathCorners(const LTVector& from, const LTVector& to) {
    NavMeshManager* const meshes = GetNavigationManager();
    if (!meshes || !meshes->FindStraightPath(from, to, 0, 1, {}, {})) return 0;
    const Sample_SoloMeshSimple* const mesh = meshes->GetSample(0);
    return mesh ? mesh->GetPathPointCount() : 0;
}

template <class Point>
Point* Find(std::map<int, Point>& points, int id) {
    const auto found = points.find(id);
    return found != points.end() ? &found->second : nullptr;
}

/// The first of equals. The nearest ones are asked first: `isMeant` may look for a way there.
template <class IsMeant>
AIBotPointFlag* FindNearest(std::map<int, AIBotPointFlag>& points, const LTVector& place, IsMeant isMeant) {
    std::vector<std::pair<float, AIBotPointFlag*>> near;
    for (auto& [id, point] : points)
        if (const float distance = VectorDistance(point.GetPosition(), place); distance < kFarthest)
            near.emplace_back(distance, &point);
    // Each round searches for the minimum anew, since erasing invalidates the iterator. The map is
    // walked by rising id and erasing keeps the order, so of two points at the same distance the
    // lower id is asked first.
    while (!near.empty()) {
        const auto nearest = std::ranges::min_element(near, {}, &std::pair<float, AIBotPointFlag*>::first);
        if (isMeant(*nearest->second)) return nearest->second;
        near.erase(nearest);
    }
    return nullptr;
}

}  // namespace

LTVector AIBotPointEx::GetPosition() const {
    const AIBotPathPointData* const data = AIBotPathScriptManager::FindPathPoint(id);
    return data ? data->position : LTVector{};
}

LTRotation AIBotPointEx::GetRotation() const {
    const AIBotPathPointData* const data = AIBotPathScriptManager::FindPathPoint(id);
    return data ? data->rotation : LTRotation{};
}

// The id is a site number here, so the base class's lookup among path points wouldn't fit. A site
// at height 20 gives 520.
LTVector AIBotPointPlant::GetPosition() const { return m_vPlace + LTVector{0, kPlantHeight, 0}; }

// Flag points.

int AIBotPointFlag::GetChance(int index) const { return index >= 0 && index < kChances ? m_Chances[index] : 0; }

void AIBotPointFlag::SetChance(int index, std::uint8_t value) {
    if (index >= 0 && index < kChances) m_Chances[index] = value;
}

void AIBotPointFlag::SetPhaseChance(int team, int phase, int column, int value) {
    if (team < 0 || team >= kTeams || phase < 0 || phase >= kPhases || column < 0 || column >= kColumns) return;
    if (value >= 0 && value <= 100) m_PhaseChances[team][phase][column] = static_cast<std::uint8_t>(value);
}

// The roll is used up column by column. With a row of 30, 20, 40, 10 a roll of 45 leaves 15 after
// stand by and falls below 0 at special zone; a roll of 95 leaves 5 for move. A linked candidate
// goes first: any roll below 80 moves there without a look at the row.
BotPointAction AIBotPointFlag::ChooseAction(int team, int phase, int roll, int candidate) const {
    if (team < 0 || team >= kTeams || phase < 0 || phase >= kPhases) return kBotActionSpecialZone;
    if (IsMoveTarget(candidate) && roll < kMoveRoll) return kBotActionMove;
    const auto& [standBy, specialZone, nextStep, move] = m_PhaseChances[team][phase];
    if (roll < 0) return kBotActionSpecialZone;
    if ((roll -= standBy) < 0) return kBotActionStandBy;
    if ((roll -= specialZone) < 0) return kBotActionSpecialZone;
    if ((roll -= nextStep) < 0) return kBotActionNextStep;
    // Not a plain less-than, because the roll may be 100: in a row that adds up to 100 it leaves
    // exactly the share of move. Rolls beyond the sum of the row end in the special zone.
    return roll <= move ? kBotActionMove : kBotActionSpecialZone;
}

int AIBotPointFlag::GetMoveWeight(int candidate) const {
    return IsMoveTarget(candidate) ? kLinkedWeight : kOtherWeight;
}

bool AIBotPointFlag::IsMoveTarget(int pointId) const {
    return std::ranges::find(moveTargets, pointId) != moveTargets.end();
}

// The manager.

AIBotPointManagerEx& AIBotPointManagerEx::GetInstance() {
    static AIBotPointManagerEx object;
    return object;
}

// Destroys every point, so pointers from the Find methods, cover links and flag groups must not be
// kept across it.
void AIBotPointManagerEx::Clear() { *this = {}; }

AIBotPointFlag* AIBotPointManagerEx::FindFlagPoint(int id) { return Find(m_FlagPoints, id); }
AIBotPointFlag* AIBotPointManagerEx::FindJumpPoint(int id) { return Find(m_JumpPoints, id); }
AIBotPointCover* AIBotPointManagerEx::FindCoverPoint(int id) { return Find(m_CoverPoints, id); }

AIBotPointFlag* AIBotPointManagerEx::FindNearestFlagPoint(const LTVector& place) {
    return FindNearest(m_FlagPoints, place, [&](const AIBotPointFlag& point) {
        const LTVector position = point.GetPosition();
        // Seen from height 100, a hidden point at 151 is passed over and one at 150 is not. This
        // test comes before the path search, which is then spared.
        const bool isOutOfSight = point.isHidden && position.y > place.y + kHiddenHeight;
        return !isOutOfSight && CountNavPathCorners(place, position) <= kMostCorners;
    });
}

AIBotPointFlag* AIBotPointManagerEx::FindNearestJumpPoint(const LTVector& place) {
    return FindNearest(m_JumpPoints, place, [](const AIBotPointFlag&) { return true; });
}

AIBotPointFlag* AIBotPointManagerEx::FindNearestPoint(const LTVector& place) {
    AIBotPointFlag* const flag = FindNearestFlagPoint(place);
    AIBotPointFlag* const jump = FindNearestJumpPoint(place);
    if (!flag || !jump) return flag ? flag : jump;
    // At equal distances the flag point wins.
    return VectorDistance(jump->GetPosition(), place) < VectorDistance(flag->GetPosition(), place) ? jump : flag;
}

void AIBotPointManagerEx::CollectPlantFlags(BotPointKind kind, std::vector<AIBotPointFlag*>& out) {
    if (kind != kBotPointPlant) return;
    for (auto& [id, point] : m_FlagPoints)
        if (point.plantLink) out.push_back(&point);
}

const AIBotPointManagerEx::FlagGroup& AIBotPointManagerEx::GetFlagGroup(int group) const {
    // Static, so that the returned reference outlives the call.
    static const FlagGroup none;
    return group >= 0 && group < kFlagGroups ? m_FlagGroups[group] : none;
}

// Ways.

const std::vector<int>* AIBotPointManagerEx::GetJumpRoute(int from, int to) const {
    // The key has a direction: a route stored as "3_7" isn't found for the way from 7 to 3.
    const auto found = m_JumpRoutes.find(std::to_string(from) + "_" + std::to_string(to));
    return found != m_JumpRoutes.end() ? &found->second : nullptr;
}

bool AIBotPointManagerEx::CopyFlagPath(int from, int to, std::vector<int>& out) const {
    const auto found = m_FlagPaths.find({from, to});
    if (found == m_FlagPaths.end()) return false;
    out = found->second;
    // A single number is no way between two points and counts as none. An empty list still returns
    // true, so GetFlagRoute checks for that itself; LoadFlagPoints stores one wherever the script
    // has no path.
    if (out.size() != 1) return true;
    out.clear();
    return false;
}

bool AIBotPointManagerEx::GetFlagRoute(int from, int to, std::vector<int>& out) const {
    if (!m_FlagPoints.contains(from) || !m_FlagPoints.contains(to)) return false;
    if (from == to) {
        // Staying gives the one id along with false, whereas an unknown point gives false and adds
        // nothing.
        out.push_back(from);
        return false;
    }
    if (!CopyFlagPath(from, to, out) || out.empty()) out.insert(out.end(), {from, to});
    return true;
}

bool AIBotPointManagerEx::GetFlagRoutePositions(int from, int to, std::vector<LTVector>& out) {
    std::vector<int> ids;
    bool isWhole = GetFlagRoute(from, to, ids);
    bool beginsWithJump = false;
    std::set<const std::vector<int>*> used;  // a jump may lead through itself
    for (std::size_t i = 0; isWhole && i + 1 < ids.size(); ++i) {
        const std::vector<int>* const jump = GetJumpRoute(ids[i], ids[i + 1]);
        // Each route is spliced in once. Without that, a route that contains its own pair of ids
        // would grow the list forever.
        if (!jump || !used.insert(jump).second) continue;
        // With ids 3, 7 and a route "3_7" of 20, 21 the list becomes 3, 20, 21, 7. The loop then
        // goes on with the pair 20, 21, so jumps within the inserted part are found, too.
        ids.insert(ids.begin() + static_cast<std::ptrdiff_t>(i) + 1, jump->begin(), jump->end());
        beginsWithJump |= i == 0;
    }
    if (ids.size() >= 2 && !beginsWithJump) ids.erase(ids.begin());
    for (const int id : ids) {
        const AIBotPointFlag* const flag = FindFlagPoint(id);
        // An id that is in both maps is taken as a flag point. One that is in neither is left out,
        // and the remaining positions are still added.
        if (const AIBotPointFlag* const point = flag ? flag : FindJumpPoint(id))
            out.push_back(point->GetPosition());
        else
            isWhole = false;
    }
    return isWhole;
}
