/*
 * Level objects read a number from the level and, on their initial update, enter their place under
 * it in the registry. The registry keeps two maps, one for the numbers 1001 to 2000 and one for
 * the rest. A lookup searches one map alone, so the caller has to know on which side its number
 * lies.
 */
#include "modes/kings/map_point.h"

#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/level_object.h"

namespace {

constexpr std::uint32_t kFirstBandPoint = 1001;
constexpr std::uint32_t kLastBandPoint = 2000;

bool IsBandPoint(std::uint32_t index) { return index >= kFirstBandPoint && index <= kLastBandPoint; }

const KingsMapPointRecord* Find(const std::map<std::uint32_t, KingsMapPointRecord>& points, int index) {
    // A negative index wraps to a large key: -1 looks for 4294967295. It is merely not found,
    // unless a point was added under that number.
    const auto point = points.find(static_cast<std::uint32_t>(index));
    return point == points.end() ? nullptr : &point->second;
}

constexpr PropertyDef kProperties[] = {
    LongInt("PointIndex", 0),
};

class KingsMapPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::Plain;
        m_bFromLevel = isFromLevel;
        if (isFromLevel) info.Read("PointIndex", m_nIndex);
    }
    void OnInitialUpdate() override {
        // A point created while the game runs stays out of the registry; so does one in a world
        // without a registry.
        if (g_pKingsMapPointRegistry && m_bFromLevel)
            g_pKingsMapPointRegistry->Add({GetPosition(), GetRotation(), static_cast<std::uint32_t>(m_nIndex)});
    }

    std::int32_t m_nIndex = 0;
    bool m_bFromLevel = false;
};
REGISTER_CLASS(KingsMapPoint, kProperties);

}  // namespace

// A repeated number overwrites the earlier record, so the last one added wins. 1000 and 2001 go to
// m_Points, 1001 and 2000 to m_BandPoints.
void KingsMapPointRegistry::Add(const KingsMapPointRecord& point) {
    (IsBandPoint(point.m_nIndex) ? m_BandPoints : m_Points)[point.m_nIndex] = point;
}

void KingsMapPointRegistry::Clear() {
    m_Points.clear();
    m_BandPoints.clear();
}

const KingsMapPointRecord* KingsMapPointRegistry::FindPoint(int index) const { return Find(m_Points, index); }

const KingsMapPointRecord* KingsMapPointRegistry::FindBandPoint(int index) const { return Find(m_BandPoints, index); }

const KingsMapPointRecord* FindKingsPoint(int index) {
    return g_pKingsMapPointRegistry ? g_pKingsMapPointRegistry->FindPoint(index) : nullptr;
}
