/*
 * Works out what a map offers bots: the ground height of its path points, the start area and
 * direction of each team, and ways between places. Init must run before team areas are asked for,
 * and its order matters: the lowest height is reset before path points and starts lower it, and
 * the directions need the centres that the starts give. The queries leave this state as it is.
 * Ways come either from a file, by point numbers, or from a search on the nav mesh.
 */
#include "bots/map_info.h"

#include "bots/bot_path_finder.h"
#include "bots/bot_path_point.h"
#include "bots/bot_path_script.h"
#include "bots/move_path.h"
#include "nav/nav_mesh_manager.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/utils.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr float kBodyHeight = 140;    // cm of a bot's place over the ground
constexpr float kSearchHeight = 120;  // where the search for the ground begins, over the point
constexpr int kMaxStartPoints = 48;
constexpr int kMaxFilePoints = 49;
constexpr std::size_t kMaxNavPoints = 256;
constexpr int kHighestPoint = 0xFFFF;  // that a file of ways can name

/// A point without ground below stays where it is.
void DropToGround(LTVector& point) {
    const auto ground = CastDown(point, kSearchHeight, kCastObjects | kCastIgnoreNonSolid, RayFilterObjectType2);
    // With ground at 200 and a factor of 1 the point ends at 340, whatever its height was before.
    if (ground) point.y = ground->point.y + kBodyHeight * RuleHook_GetRacingFactor63();  // scale of distances
}

/// In the doorway of a closed door nobody can walk on.
bool IsFree(NavMeshManager& meshes, const LTVector& point) {
    return meshes.FindNearestPoly(point, 0) && !meshes.IsPointBlocked(point, 0);
}

/// No way begins in such a doorway: who stands there steps back first.
LTVector FindFreeStart(NavMeshManager& meshes, const LTVector& from) {
    constexpr float kStep = 40, kFarthest = 160;
    constexpr LTVector kSides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    if (!meshes.IsPointBlocked(from, 0)) return from;
    // Tries four sides at 40, then at 80, 120 and 160, so a nearer free place wins. Places with a
    // part of the level in between are passed over, or the way could begin behind a wall. If all
    // sixteen fail, the blocked start itself is given back.
    for (float distance = kStep; distance <= kFarthest; distance += kStep) {
        for (const LTVector& side : kSides) {
            const LTVector place = from + distance * side;
            if (IsFree(meshes, place) && !IsLevelBetween(from, place)) return place;
        }
    }
    return from;
}

}  // namespace

void ABMapInfo::Init() {
    lowestY = std::numeric_limits<float>::max();
    InitToolPosY();
    InitStartPoints();
    InitTeamDirections();
}

void ABMapInfo::InitToolPosY() {
    for (const auto& [index, data] : AIBotPathScriptManager::GetPathPointMap()) {
        // The drop overwrites y, so each run starts again from the height that was kept. The
        // lowest height is taken after the drop, because that is where bots will be.
        data->position.y = data->levelHeight;  // the level may be played for the second time
        DropToGround(data->position);
        lowestY = std::min(lowestY, data->position.y);
    }
}

void ABMapInfo::InitStartPoints() {
    constexpr float kFar = std::numeric_limits<float>::max();
    // The boxes begin inside out, so that the first start point sets both corners. A team without
    // start points keeps such a box, and its centre comes out as zero.
    for (ABTeamArea& team : m_Teams) team.box = {{kFar, kFar, kFar}, {-kFar, -kFar, -kFar}};
    for (int i = 0; i < kMaxStartPoints; ++i) {
        LTVector place;
        // Numbers count up from 0, and the first one without a position ends the search, so start
        // points after a gap are not seen. Even numbers go to team 0, odd ones to team 1.
        if (!g_pServer->GetPosition(FindFirstObject("GameStartPoint" + std::to_string(i)), place)) break;
        Box& box = m_Teams[i % 2].box;
        box.minimum = {std::min(box.minimum.x, place.x), std::min(box.minimum.y, place.y),
                       std::min(box.minimum.z, place.z)};
        box.maximum = {std::max(box.maximum.x, place.x), std::max(box.maximum.y, place.y),
                       std::max(box.maximum.z, place.z)};
        lowestY = std::min(lowestY, place.y);
    }
    for (ABTeamArea& team : m_Teams) team.centre = (team.box.minimum + team.box.maximum) * 0.5f;
}

void ABMapInfo::InitTeamDirections() {
    m_Teams[0].direction = Normalized(m_Teams[1].centre - m_Teams[0].centre);
    m_Teams[1].direction = Normalized(m_Teams[0].centre - m_Teams[1].centre);
}

bool ABMapInfo::IsOnNavMesh(const LTVector& point) const {
    NavMeshManager* const meshes = GetNavigationManager();
    return meshes && IsFree(*meshes, point);
}

int ABMapInfo::GetFirstPointOfArea(int area) const {
    // Points without an area carry -1 too, so without this check the first of them would be
    // returned.
    if (area == -1) return -1;
    for (const auto& [index, data] : AIBotPathScriptManager::GetPathPointMap())
        if (data->areaId == area) return index;
    return -1;
}

int ABMapInfo::FindNearestPathPoint(const LTVector& point) const {
    int nearest = -1;
    float best = std::numeric_limits<float>::infinity();
    for (const auto& [index, data] : AIBotPathScriptManager::GetPathPointMap()) {
        const float distance = VectorDistanceSqr(data->position, point);
        // The negated comparison also skips a distance that is not a number. Of equally near
        // points the first one met stays.
        if (!(distance < best)) continue;
        best = distance;
        nearest = index;
    }
    return nearest;
}

int ABMapInfo::GetForwardArea(int team, const LTVector& point) const {
    int nearest = -1;
    float best = std::numeric_limits<float>::infinity();
    for (const auto& [index, data] : AIBotPathScriptManager::GetPathPointMap()) {
        const LTVector offset = data->position - point;
        // A positive product means that the point lies towards the other team. With direction (1,
        // 0, 0) an offset of (300, 0, 50) counts, and (-10, 0, 0) does not, however near it is. A
        // zero direction lets no point through, so the answer is -1.
        if (data->areaId == -1 || !(DotProduct3(offset, GetTeamArea(team).direction) > 0)) continue;
        if (!(VectorLengthSqr(offset) < best)) continue;
        best = VectorLengthSqr(offset);
        nearest = data->areaId;
    }
    return nearest;
}

bool ABMapInfo::GetFilePath(int fromPoint, int toPoint, BotMovePath* path) const {
    // The lookup takes 16-bit numbers, and a larger one would wrap round to another point: 65537
    // would ask for point 1. This also turns away -1, which stands for no point.
    if (fromPoint < 0 || toPoint < 0 || fromPoint > kHighestPoint || toPoint > kHighestPoint) return false;
    const auto way = AIBotPathFinder::GetInstance().Lookup(static_cast<std::uint16_t>(fromPoint),
                                                           static_cast<std::uint16_t>(toPoint));
    if (!way) return false;
    if (way->count > kMaxFilePoints) {
        g_pServer->Print(PrintLevel::Error, FormatString("navi count is many. count = %d", way->count));
        return false;
    }
    if (!path) return true;
    path->Clear();
    path->points.resize(way->points.size() / sizeof(LTVector));
    path->pointKeys.resize(path->points.size());
    if (way->count < 1) return true;
    std::memcpy(path->points.data(), way->points.data(), way->points.size());
    std::memcpy(path->pointKeys.data(), way->values.data(), way->values.size());
    if (std::ranges::all_of(path->points, IsFinite)) return true;
    path->Clear();
    return false;
}

bool ABMapInfo::FindNavPath(const LTVector& from, const LTVector& to, BotMovePath* path) const {
    NavMeshManager* const meshes = GetNavigationManager();
    if (!meshes || !meshes->FindStraightPath(FindFreeStart(*meshes, from), to, 0, 1, {}, {})) return false;
    const Sample_SoloMeshSimple* const mesh = meshes->GetSample(0);
    // A negative count is raised to 0 before the cast, which would otherwise make a huge number of
    // it.
    const std::size_t found = mesh ? static_cast<std::size_t>(std::max(mesh->GetPathPointCount(), 0)) : 0;
    const std::size_t count = std::min({found, meshes->resultPoints.size(), kMaxNavPoints});
    if (count == 0) return false;
    if (!path) return true;
    path->Clear();
    path->points.reserve(kMaxNavPoints);  // at once for all that follow
    path->pointKeys.reserve(kMaxNavPoints);
    for (std::size_t i = 0; i < count; ++i) {
        LTVector point = meshes->resultPoints[i];
        DropToGround(point);
        // The length adds up the legs between points already dropped to the ground, so it includes
        // their differences in height. The first point has no leg.
        if (i > 0) path->length += VectorDistance(path->points.back(), point);
        path->points.push_back(point);
        // Points beyond the end of the link keys get -1, so that there is still one key for each
        // point.
        path->pointKeys.push_back(i < meshes->linkKeys.size() ? meshes->linkKeys[i] : -1);
    }
    return true;
}
