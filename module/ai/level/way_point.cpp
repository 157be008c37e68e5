/*
 * Way points and start points read their numbers from the level and report to the rule of the map
 * once all objects exist. A way point also carries a weighted bag of values, from which the draws
 * take without putting back until it is used up and fills itself again.
 */
#include "ai/level/way_point.h"

#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/random.h"
#include "world/object_property.h"

#include <algorithm>

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("GroupType"),
    LongInt("Index"),
    LongInt("NextIndex"),
};
constexpr PropertyDef kStartProperties[] = {
    LongInt("TeamIndex"),
};

}  // namespace

REGISTER_CLASS(AI2MapWayPoint, kProperties);
REGISTER_CLASS(AI2StartPoint, kStartProperties);

void AI2MapWayPoint::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.objectType = ObjectType::Plain;
    if (!isFromLevel) return;
    info.Read("GroupType", m_nGroupType);
    info.Read("Index", m_nIndex);
    info.Read("NextIndex", m_nNextIndex);
}

void AI2MapWayPoint::OnAllObjectsCreated() {
    TellRule(Pack(kObjectMessageWayPointAdded), m_hObject);
}

void AI2MapWayPoint::AddToBag(int value, int weight) {
    // A negative weight counts as 0: the entry stays in the list but is not drawn.
    const int count = std::max(weight, 0);
    m_Bag.push_back({value, count, count});
}

void AI2MapWayPoint::ResetBag() {
    for (BagEntry& entry : m_Bag) entry.remaining = entry.weight;
}

// Summed in 64 bits, so that several large weights can't overflow.
std::int64_t AI2MapWayPoint::CountRemaining() const {
    std::int64_t count = 0;
    for (const BagEntry& entry : m_Bag) count += entry.remaining;
    return count;
}

int AI2MapWayPoint::DrawFromBag() {
    const std::int64_t count = CountRemaining();
    // The limit of count - 1 catches a random number of exactly 1. For an empty bag it gives -1,
    // which ends the loop below without a value.
    std::int64_t draw = std::min(static_cast<std::int64_t>(GetRandomClosed() * static_cast<double>(count)), count - 1);
    for (BagEntry& entry : m_Bag) {
        // Walks through the entries as if their pieces lay in a row. With 2 and 1 remaining, a
        // draw of 2 passes the first entry, becomes 0 and takes the second.
        if (draw >= entry.remaining) {
            draw -= entry.remaining;
            continue;
        }
        if (draw < 0) break;
        --entry.remaining;
        const int value = entry.value;
        // That was the last piece, so the bag is full again before the next draw.
        if (count == 1) ResetBag();
        return value;
    }
    return -1;
}

void AI2StartPoint::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    AI2MapWayPoint::OnPrecreate(info, isFromLevel);
    if (!isFromLevel) return;
    m_nStartNumber = ReadNumberInName(info);
    info.Read("TeamIndex", m_nTeamIndex);
}

// A start point is also a way point, so the rule gets two messages, the one about the start point
// first.
void AI2StartPoint::OnAllObjectsCreated() {
    TellRule(Pack(kObjectMessageStartPointAdded), m_hObject);
    AI2MapWayPoint::OnAllObjectsCreated();
}
