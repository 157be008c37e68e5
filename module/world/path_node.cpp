/*
 * Keeps the path nodes of a level and builds ordered ways from them. A node reads its course and
 * index before creation and describes itself to clients once all objects exist. FindPath works on
 * the server's own nodes: it groups those in the wanted range by course, picks the nearest course
 * and returns its points in the direction asked for.
 */
#include "world/path_node.h"

#include "protocol/arcade.h"
#include "shell/class_registration.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "world/level_object.h"
#include "world/object_property.h"

#include <algorithm>
#include <limits>
#include <map>
#include <utility>

namespace {

constexpr PropertyDef kPathNodeProperties[] = {
    LongInt("CourseNumber"),
    LongInt("PathIndex"),
};

class PathNode : public LevelObject {
public:
    GAMEPROTO_SC_CREATE_PATHNODE m_Description;
    using LevelObject::GetPosition;

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags |= kFlagForClients;
        if (!isFromLevel) return;
        ReadValue(info, "CourseNumber", m_Description.m_nCourse);
        ReadValue(info, "PathIndex", m_Description.m_nIndex);
    }
    void OnAllObjectsCreated() override {
        m_Description.m_vPosition = GetPosition();
        SetCreationMessage(Pack(MSG_SC_CREATE_PATHNODE, m_Description));
    }

    // Enters the node in the list that FindPath goes through.
    LevelList<PathNode>::Entry m_Entry{*this};
};

}  // namespace

REGISTER_CLASS(PathNode, kPathNodeProperties);

std::vector<LTVector> FindPath(int firstIndex, int lastIndex, const LTVector& place) {
    const auto [least, most] = std::minmax(firstIndex, lastIndex);
    // Both maps are sorted, so points come out by rising index whatever order the nodes were
    // created in. Two nodes with the same course and index share one entry, and the later one's
    // position stays.
    std::map<int, std::map<int, LTVector>> courses;
    for (const PathNode* const node : LevelList<PathNode>::All()) {
        const auto index = static_cast<int>(node->m_Description.m_nIndex);
        if (index >= least && index <= most)
            courses[static_cast<int>(node->m_Description.m_nCourse)][index] = node->GetPosition();
    }
    std::vector<LTVector> path;
    float nearest = std::numeric_limits<float>::max();
    for (const auto& [course, nodes] : courses) {
        float distance = std::numeric_limits<float>::max();
        for (const auto& [index, node] : nodes) distance = std::min(distance, VectorDistanceSqr(node, place));
        // Squared distances are enough for a comparison. On a tie the course with the lower number
        // stays, as it came first.
        if (distance >= nearest) continue;
        nearest = distance;
        path.clear();
        for (const auto& [index, node] : nodes) path.push_back(node);
    }
    // The nodes were gathered upwards: a way from 5 to 2 stands here as 2, 3, 4, 5 and is turned
    // round.
    if (firstIndex > lastIndex) std::ranges::reverse(path);
    return path;
}
