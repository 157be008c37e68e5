/*
 * Keeps objects in a grid under small numbers and answers box, sphere, ray and sweep questions
 * from that grid and from the level's fixed geometry. Add hands out the number, and Place and
 * SetDims refresh the box that the grid holds, so searches see a new position or size once one of
 * them has run. The grid only proposes candidates; m_ByNumber turns their numbers into objects,
 * and the sphere, ray and sweep searches then measure exactly. Handles of placed and driven
 * objects are gathered in two lists on the way. SetLevel empties the grid, so it belongs before
 * the first Add.
 */
#include "host/bodies.h"

#include "host/model_file.h"
#include "host/object_store.h"

#include <boost/container/small_vector.hpp>

using namespace vectors;

namespace host {

namespace {

constexpr std::array<std::pair<std::uint32_t, std::uint32_t>, 7> kSearches = {{
    {kFindPlacedWeapons, kKindPlacedWeapon | kKindRideTower},
    {kFindMonsters, kKindMonster},
    {kFindCores, kKindCore},
    {kFindPlayers, kKindPlayer},
    {kFindSquads, kKindSquad},
    {kFindAttackPoints, kKindAttackPoint},
    {kFindBots, kKindBot},
}};

// Bits that stand in no pair add nothing. A mask made only of such bits gives 0, and InSphere then
// finds nothing, unless the mask is kFindAnything, which skips the test.
std::uint32_t KindsOf(std::uint32_t mask) {
    std::uint32_t kinds = 0;
    for (const auto& [find, kind] : kSearches) {
        if (mask & find) kinds |= kind;
    }
    return kinds;
}

/// The body part that a ray meets first. Parts turn with their model.
std::uint32_t NodeOnRay(const GameObject& object, const LTVector& from, const LTVector& way) {
    if (!object.model) return 0;
    const LTRotation& rotation = object.rotation;
    // The ray is turned back into the model's own frame, so that the boxes of the nodes can stay
    // aligned with the axes, as MeetBox takes them.
    const LTVector start = Unrotate(rotation, from - object.position), direction = Unrotate(rotation, way);
    std::uint32_t nearest = 0;
    // Times are shares of the way, so 2 lies beyond its end at 1 and a meeting on the way beats
    // it. When no node is met the answer stays 0, the same as for the first node.
    float time = 2;
    for (std::uint32_t i = 0; i < object.model->nodes.size(); ++i) {
        const ModelNode& node = object.model->nodes[i];
        const auto meeting = MeetBox(start, direction, Box::Around(node.centre, node.dims));
        if (meeting && meeting->enter < time) {
            time = meeting->enter;
            nearest = i;
        }
    }
    return nearest;
}

}  // namespace

void Bodies::SetLevel(const Level& level, HOBJECT world) {
    m_Level.Load(level);
    m_hWorld = world;
    // The cells are sized by the level's bounds, so the level has to be loaded by now.
    m_Grid.Reset(m_Level.Bounds());
}

// Numbers given back by Remove are used again before new ones are made: after body 3 is removed,
// the next object added becomes body 3. That keeps m_ByNumber and the grid's own list short.
void Bodies::Add(GameObject& object) {
    if (m_FreeNumbers.empty()) {
        object.body = static_cast<std::uint32_t>(m_ByNumber.size());
        m_ByNumber.push_back(&object);
    } else {
        object.body = m_FreeNumbers.back();
        m_FreeNumbers.pop_back();
        m_ByNumber[object.body] = &object;
    }
    // The number has to be set before this, because the box is filed under it. FlagsChanged then
    // takes up an object that arrives with gravity already on.
    Place(object, object.position);
    FlagsChanged(object);
}

void Bodies::Remove(GameObject& object) {
    // The pointer is compared as well, because numbers are reused: an object that was removed
    // still carries its old number, which may belong to another one by now.
    if (object.body >= m_ByNumber.size() || m_ByNumber[object.body] != &object) return;  // not added yet
    m_Grid.Remove(object.body);
    m_ByNumber[object.body] = nullptr;
    m_FreeNumbers.push_back(object.body);
}

void Bodies::Update(GameObject& object) {
    ++object.bodyChanges;
    m_Grid.Set(object.body, Box::Around(object.position, object.dims));
}

void Bodies::Place(GameObject& object, const LTVector& position) {
    if (!IsFinite(position)) return;
    object.position = position;
    Update(object);
    // std::exchange sets the mark and returns the old one, so an object placed several times is
    // listed once for as long as the mark stays set.
    if (!std::exchange(object.isPlaced, true)) m_Placed.push_back(object.handle);
}

void Bodies::SetDims(GameObject& object, const LTVector& dims) {
    if (!IsFinite(dims)) return;
    // Sizes are half extents and don't go below 0: {5, -1, 5} is kept as {5, 0, 5}.
    object.dims = Highest(dims, {});
    Update(object);
}

void Bodies::SetVelocity(GameObject& object, const LTVector& velocity) {
    if (!IsFinite(velocity)) return;
    object.velocity = velocity;
    // Only a velocity other than zero puts the object on the list. Setting it back to zero doesn't
    // take the object off here.
    if (velocity != LTVector{} && !std::exchange(object.isDriven, true)) m_Driven.push_back(object.handle);
}

void Bodies::FlagsChanged(GameObject& object) {
    ++object.bodyChanges;
    if (object.Has(kFlagGravity) && !std::exchange(object.isDriven, true)) m_Driven.push_back(object.handle);
}

std::vector<HOBJECT> Bodies::InBox(const Box& box) {
    std::vector<HOBJECT> found;
    if (!IsFinite(box.minimum) || !IsFinite(box.maximum)) return found;
    for (const std::uint32_t body : m_Grid.InBox(box)) found.push_back(m_ByNumber[body]->handle);
    // The grid lists bodies cell by cell; sorting by handle makes the order independent of where
    // they stand.
    std::sort(found.begin(), found.end());
    return found;
}

std::vector<HOBJECT> Bodies::InSphere(const LTVector& centre, float radius, std::uint32_t mask) {
    std::vector<HOBJECT> found;
    if (!IsFinite(centre) || !std::isfinite(radius)) return found;
    const std::uint32_t kinds = KindsOf(mask);
    for (const std::uint32_t body : m_Grid.InBox(Box::Around(centre, {radius, radius, radius}))) {
        const GameObject& object = *m_ByNumber[body];
        if (mask != kFindAnything && !(object.flags[static_cast<int>(FlagWord::Kind)] & kinds)) continue;
        const Box box = Box::Around(object.position, object.dims);
        // The point of the box that is closest to the centre, found by clamping each coordinate. A
        // box from -10 to 10 with the centre at x = 25 gives 10, a distance of 15, so a radius of
        // 15 still finds it.
        const LTVector nearest = Lowest(Highest(centre, box.minimum), box.maximum);
        if (Length(nearest - centre) <= radius) found.push_back(object.handle);
    }
    std::sort(found.begin(), found.end());
    return found;
}

std::array<HOBJECT, 5> Bodies::ContainersOf(const GameObject& object) {
    std::array<HOBJECT, 5> containers{};
    if (!IsFinite(object.position)) return containers;
    boost::container::small_vector<HOBJECT, 16> found;
    // A box without size, so this asks for what covers the one point where the object is, whatever
    // the object's own dims.
    for (const std::uint32_t body : m_Grid.InBox({object.position, object.position})) {
        const GameObject& other = *m_ByNumber[body];
        const bool isContainer = other.type == ObjectType::Volume && other.containerCode != 0 && other.active;
        if (isContainer && &other != &object) found.push_back(other.handle);
    }
    std::sort(found.begin(), found.end());
    // Of more than five containers those with the lowest handles are kept; with fewer, the places
    // left over stay null.
    std::copy_n(found.begin(), std::min(found.size(), containers.size()), containers.begin());
    return containers;
}

std::optional<CastHit> Bodies::Cast(const LTVector& from, const LTVector& way, std::uint32_t flags,
                                    const ObjectFilter& stops) {
    if (!IsFinite(from) || !std::isfinite(Length(way))) return {};
    struct Met {
        float time;
        HOBJECT object;
        CastHit hit;
    };
    // Equal times are settled by handle, so that the same ray gives the same answer in whatever
    // order the grid lists the bodies.
    const auto isNearer = [](const Met& a, const Met& b) {
        return a.time != b.time ? a.time < b.time : a.object < b.object;
    };
    std::optional<Met> world;
    if (auto level = m_Level.Ray(from, way)) {
        // The time of entry is kept before the far side replaces the hit, because the order along
        // the ray goes by where things are entered.
        const float time = level->time;
        if (flags & kCastFarSide) level = m_Level.FarSide(from, way, *level);
        world = {
            time, m_hWorld, {from + way * level->time, level->normal, m_hWorld, level->polygon, level->surface, 0}};
    }
    // Most rays end at the level, and what lies behind it need not be looked for.
    const auto findStop = [&](bool isBehindLevel) -> std::optional<CastHit> {
        constexpr float kLittleMore = 0.001f;
        boost::container::small_vector<Met, 16> met;  // filled first: the filter may ask for further searches
        if (world && !isBehindLevel) met.push_back(*world);
        if (flags & kCastObjects) {
            // The first search ends just behind the level. If the ray meets the level at 0.4, only
            // the share up to 0.401 is searched; the little more keeps objects that touch the
            // level's surface there among the candidates.
            const float share = world && !isBehindLevel ? std::min(world->time + kLittleMore, 1.0f) : 1;
            for (const std::uint32_t body : m_Grid.AlongWay({from, from}, way * share)) {
                const GameObject& object = *m_ByNumber[body];
                if (!object.HasBody() || object.type == ObjectType::Volume) continue;
                if ((flags & kCastIgnoreNonSolid) && !object.Has(kFlagSolid)) continue;
                const auto meeting = MeetBox(from, way, Box::Around(object.position, object.dims));
                if (!meeting) continue;
                Met one{meeting->enter, object.handle, {}};
                // Splits the objects between the two passes: the first keeps those nearer than the
                // level, the second the others. The filter has refused the nearer ones by then and
                // isn't asked about them again.
                if (world && isNearer(one, *world) == isBehindLevel) continue;
                const bool farSide = (flags & kCastFarSide) != 0;
                const LTVector point = from + way * (farSide ? meeting->leave : meeting->enter);
                one.hit = {point,
                           farSide ? meeting->farNormal : meeting->normal,
                           object.handle,
                           0,
                           0,
                           NodeOnRay(object, from, way)};
                met.push_back(one);
            }
        }
        std::sort(met.begin(), met.end(), isNearer);
        // The filter is asked from near to far, and the first object that it accepts ends the ray.
        // Without a filter the nearest one does.
        for (const Met& one : met) {
            if (!stops || stops(one.object)) return one.hit;
        }
        return {};
    };
    const std::optional<CastHit> hit = findStop(false);
    // Without a level hit the first pass has covered the whole way, so a second one is needed only
    // when the filter let the ray through the level.
    return hit || !world ? hit : findStop(true);
}

std::optional<Bodies::Obstacle> Bodies::Sweep(const GameObject& object, const LTVector& from, const LTVector& way,
                                              bool levelOnly) {
    if (!std::isfinite(Length(way))) return {};
    // Dims smaller than the skin become 0 instead of turning the box inside out.
    const Box start = Box::Around(from, Highest(object.dims - LTVector{kSkin, kSkin, kSkin}, {}));
    std::optional<Obstacle> nearest;
    if (const auto hit = m_Level.Sweep(start, way)) nearest = {hit->time, hit->normal, m_hWorld};
    for (const std::uint32_t body : m_Grid.AlongWay(start, way)) {
        const GameObject& other = *m_ByNumber[body];
        if (&other == &object || !other.HasBody() || !other.Has(kFlagSolid)) continue;
        if (levelOnly && other.type != ObjectType::WorldModel) continue;
        const auto meeting = SweepBox(start, way, Box::Around(other.position, other.dims));
        // Only a strictly earlier meeting replaces the one found, so at equal times the level's
        // fixed geometry stays the answer.
        if (meeting && (!nearest || meeting->enter < nearest->time)) {
            nearest = {meeting->enter, meeting->normal, other.handle};
        }
    }
    return nearest;
}

// What isn't solid is stopped by the level alone: characters let it through.
bool Bodies::IsPathBlocked(const GameObject& object, const LTVector& from, const LTVector& to) {
    // Positions that aren't finite count as not blocked.
    return IsFinite(from) && IsFinite(to) && Sweep(object, from, to - from, !object.Has(kFlagSolid));
}

HOBJECT Bodies::GroundBelow(const GameObject& object, float above, float below) {
    // For a normal of length 1 this lets through slopes of less than 60 degrees.
    constexpr float steepest = 0.5f;
    const LTVector start = object.position + LTVector{0, above, 0};
    // With the 10 and 5 of GroundOf the box starts 10 higher and is swept 15.1 down; the skin
    // makes up for the smaller box. Only the first obstacle counts: if it is too steep, the answer
    // is null, even with flat ground below it.
    const auto hit = Sweep(object, start, {0, -(above + below + kSkin), 0});
    return hit && hit->normal.y > steepest ? hit->object : HOBJECT{};
}

HOBJECT Bodies::GroundOf(const GameObject& object) {
    // Clients report their positions rounded and a little late.
    return GroundBelow(object, 10, 5);
}

}  // namespace host
