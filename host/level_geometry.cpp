/*
 * Answers what a ray, a moving box or a resting box meets in the fixed geometry of a level. Load
 * puts boxes and triangles into one grid under a common numbering, boxes first. Each query lets
 * the grid name the candidates and then tests them exactly. Ray, Sweep and FarSide keep the
 * nearest, while Touch takes the first. Hit times are shares of the given way, and a hit's polygon
 * is the item number plus one, from which FarSide finds the shape again.
 */
#include "host/level_geometry.h"

#include "host/level_file.h"

using namespace vectors;

namespace host {

namespace {

Box Around(const Triangle& triangle) {
    const auto& [a, b, c] = triangle.corners;
    return {Lowest(a, Lowest(b, c)), Highest(a, Highest(b, c))};
}

void KeepNearer(std::optional<LevelGeometry::Hit>& nearest, const LevelGeometry::Hit& hit) {
    // Of two hits at the same time the first stays.
    if (!nearest || hit.time < nearest->time) nearest = hit;
}

}  // namespace

// Replaces whatever was loaded before. A level without geometry keeps the default bounds and an
// empty grid.
void LevelGeometry::Load(const Level& level) {
    *this = {};
    for (const LevelBox& box : level.boxes) {
        m_Boxes.push_back({Lowest(box.minimum, box.maximum), Highest(box.minimum, box.maximum)});
        m_BoxSurfaces.push_back(box.surface);
    }
    for (const LevelTriangle& triangle : level.triangles) m_Triangles.emplace_back(triangle.corners, triangle.surface);

    // The order in this list is the numbering: with 2 boxes, item 1 is the second box and item 2
    // the first triangle. The queries subtract the number of boxes to get back.
    std::vector<Box> all = m_Boxes;
    for (const Triangle& triangle : m_Triangles) all.push_back(Around(triangle));
    if (all.empty()) return;
    m_Bounds = all.front();
    for (const Box& box : all) {
        m_Bounds = {Lowest(m_Bounds.minimum, box.minimum), Highest(m_Bounds.maximum, box.maximum)};
    }
    // The grid must know its bounds before items are set into it.
    m_Grid.Reset(m_Bounds);
    for (std::uint32_t i = 0; i < all.size(); ++i) m_Grid.Set(i, all[i]);
}

std::optional<LevelGeometry::Hit> LevelGeometry::Ray(const LTVector& from, const LTVector& way) {
    std::optional<Hit> nearest;
    for (const std::uint32_t item : m_Grid.AlongWay({from, from}, way)) {
        if (item < m_Boxes.size()) {
            if (const auto meeting = MeetBox(from, way, m_Boxes[item])) {
                KeepNearer(nearest, {meeting->enter, meeting->normal, item + 1, m_BoxSurfaces[item]});
            }
        } else {
            const Triangle& triangle = m_Triangles[item - m_Boxes.size()];
            if (const auto time = MeetTriangle(from, way, triangle)) {
                // Triangles are met from both sides, so the normal is turned against the ray.
                const LTVector normal = Dot(triangle.normal, way) > 0 ? -triangle.normal : triangle.normal;
                KeepNearer(nearest, {*time, normal, item + 1, triangle.surface});
            }
        }
    }
    return nearest;
}

// A box gives its far side directly. For a triangle, the next one behind it that faces the other
// way along the ray counts as the back of the same body.
LevelGeometry::Hit LevelGeometry::FarSide(const LTVector& from, const LTVector& way, const Hit& hit) {
    Hit out = hit;
    out.normal = -hit.normal;
    if (hit.polygon <= m_Boxes.size()) {
        if (const auto meeting = MeetBox(from, way, m_Boxes[hit.polygon - 1])) {
            out.time = meeting->leave;
            out.normal = meeting->farNormal;
        }
        return out;
    }
    const float firstSide = Dot(m_Triangles[hit.polygon - 1 - m_Boxes.size()].normal, way);
    const float worldSize = Length(m_Bounds.maximum - m_Bounds.minimum);
    // The same direction, but as long as the diagonal of the whole level, so that a back beyond
    // the end of the way is found too. The lower limit avoids a division by zero.
    const LTVector beyond = way * (worldSize / std::max(Length(way), 1e-6f));
    const LTVector start = from + way * hit.time;
    std::optional<Hit> nearest;
    for (const std::uint32_t item : m_Grid.AlongWay({start, start}, beyond)) {
        if (item < m_Boxes.size()) continue;
        const Triangle& triangle = m_Triangles[item - m_Boxes.size()];
        // Skips triangles that face the same way, among them the one first met, and those edge-on
        // to the ray.
        if (Dot(triangle.normal, way) * firstSide >= 0) continue;
        if (const auto time = MeetTriangle(start, beyond, triangle)) {
            const LTVector normal = firstSide < 0 ? triangle.normal : -triangle.normal;
            KeepNearer(nearest, {*time, normal, item + 1, triangle.surface});
        }
    }
    // Without a back the way out is at the same time as the way in.
    if (!nearest) return out;
    // Turns a share of beyond into a share of way: with lengths 1000 and 200, a hit at 0.5 and a
    // back at 0.1 give 0.5 + 0.1 * 1000 / 200 = 1. The result may exceed 1.
    nearest->time = hit.time + nearest->time * Length(beyond) / Length(way);
    return *nearest;
}

std::optional<LevelGeometry::Hit> LevelGeometry::Sweep(const Box& start, const LTVector& way) {
    std::optional<Hit> nearest;
    for (const std::uint32_t item : m_Grid.AlongWay(start, way)) {
        const bool isBox = item < m_Boxes.size();
        const auto meeting =
            isBox ? SweepBox(start, way, m_Boxes[item]) : SweepBox(start, way, m_Triangles[item - m_Boxes.size()]);
        // A sweep doesn't report the surface; it is 0 here.
        if (meeting) KeepNearer(nearest, {meeting->enter, meeting->normal, item + 1, 0});
    }
    return nearest;
}

std::optional<LTVector> LevelGeometry::Touch(const Box& box) {
    for (const std::uint32_t item : m_Grid.InBox(box)) {
        if (item < m_Boxes.size()) return ContactNormal(box, m_Boxes[item]);
        const Triangle& triangle = m_Triangles[item - m_Boxes.size()];
        // The grid knows a triangle only by the box around it, which may meet the body where the
        // triangle doesn't.
        if (!Overlap(box, triangle)) continue;
        const LTVector centre = (box.minimum + box.maximum) * 0.5f;
        // Turned to the side on which the middle of the box lies, so that it points out of the
        // surface towards the body.
        return Dot(centre - triangle.corners[0], triangle.normal) < 0 ? -triangle.normal : triangle.normal;
    }
    return {};
}

}  // namespace host
