/*
 * Keeps the table of up to five bomb sites and answers which one a point is in or near. Level
 * objects enter themselves through SetSite in their initial update; FillDefaultSites then fills
 * the gaps from objects with fixed names and sets m_nCount, so clients get an empty list before
 * that. Clear has to come before the next world's objects enter, or the old sites would still be
 * there.
 */
#include "world/bomb_sites.h"

#include "protocol/world.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/level_object.h"

#include <algorithm>

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("Index"),  // 0 to 4
    Vector("Dims", {}, kPropertyBox),
};

constexpr float kDefaultRadius = 800;

bool Contains(const CBombSites::Site& site, const LTVector& point) {
    if (!site.m_hObject) return false;
    // A height below 1 means a sphere with x as its radius, which is how the default sites with
    // {800, 0, 0} work. Otherwise the dimensions are half the edges of a box.
    if (site.m_vDims.z < 1) return VectorDistance(site.m_vPosition, point) <= site.m_vDims.x;
    const Box box = BoxAround(site.m_vPosition, site.m_vDims);
    return IsPointInBox(point, box.minimum, box.maximum);
}

}  // namespace

CBombSites& CBombSites::GetInstance() {
    static CBombSites sites;
    return sites;
}

void CBombSites::Clear() { *this = {}; }

bool CBombSites::SetSite(int index, HOBJECT object, const LTVector& halfExtents) {
    if (index < 0 || index >= kMaxSites || !object) return false;
    Site& site = m_Sites[index];
    // Replaces the whole entry, so nothing of an earlier site stays behind.
    site = {.m_hObject = object, .m_vDims = halfExtents};
    // The position is a copy made now; the site doesn't follow an object that moves later.
    g_pServer->GetPosition(object, site.m_vPosition);
    return true;
}

void CBombSites::FillDefaultSites() {
    for (int index = 0; index < kMaxSites; ++index) {
        // A site that the level has set itself takes precedence over an object named "C4Area0" to
        // "C4Area4".
        if (m_Sites[index].m_hObject) continue;
        if (const HOBJECT area = FindFirstObject("C4Area" + std::to_string(index)))
            SetSite(index, area, {kDefaultRadius, 0, 0});
        else
            m_Sites[index].m_vPosition = kInvalidVector;
    }
    // Unused sites count too, so that the place of a site in the message remains its index.
    m_nCount = kMaxSites;
}

void CBombSites::ReportMissing() const {
    if (std::ranges::all_of(m_Sites, [](const Site& site) { return !site.m_hObject; }))
        PrintLog(PrintLevel::Error, "The map has no bomb site: nobody can plant a bomb");
}

bool CBombSites::GetSitePosition(int index, LTVector& position) const {
    if (index < 0 || index >= kMaxSites || !m_Sites[index].m_hObject) return false;
    position = m_Sites[index].m_vPosition;
    return true;
}

std::uint16_t CBombSites::FindSiteAt(const LTVector& point) const {
    // Goes from the highest index down, so where sites 1 and 3 overlap the answer is 3.
    for (int index = kMaxSites - 1; index >= 0; --index)
        if (Contains(m_Sites[index], point)) return static_cast<std::uint16_t>(index);
    return kNoSite;
}

int CBombSites::GetNearestSiteIndex(const LTVector& point) const {
    int nearest = 0;  // also when it isn't in use
    // Squared distances are enough to compare, and of two equally near sites the lower index
    // stays.
    for (int index = 1; index < kMaxSites; ++index)
        if (m_Sites[index].m_hObject && VectorDistanceSqr(m_Sites[index].m_vPosition, point) <
                                            VectorDistanceSqr(m_Sites[nearest].m_vPosition, point))
            nearest = index;
    return nearest;
}

void CBombSites::SendToClient(HCLIENT client) {
    GAMEPROTO_SC_BOMBSITES message;
    for (const Site& site : std::span(m_Sites).first(static_cast<std::size_t>(m_nCount)))
        message.m_Sites.push_back({site.m_vPosition, site.m_vDims});
    ::SendToClient(Pack(MSG_SC_BOMBSITES, message), client);
}

/// Marks a bomb site in a level.
class C4AreaObject : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        if (!isFromLevel) return;
        info.Read("Index", m_nIndex);
        info.Read("Dims", m_vDims);
    }
    void OnInitialUpdate() override {
        CBombSites& sites = CBombSites::GetInstance();
        LTVector taken;
        const std::string name = g_pServer->ObjectName(m_hObject);
        // Has to be asked before SetSite, which overwrites the entry: of two objects with the same
        // index the later one wins, and this only reports it.
        if (sites.GetSitePosition(m_nIndex, taken))
            PrintLog(PrintLevel::Error, "C4AreaObject %s: it takes the place of another bomb site %d", name, m_nIndex);
        if (!sites.SetSite(m_nIndex, m_hObject, m_vDims))
            PrintLog(PrintLevel::Error, "C4AreaObject %s: there is no bomb site %d", name, m_nIndex);
        else if (m_vDims.x <= 0)
            PrintLog(PrintLevel::Error, "C4AreaObject %s: nobody can plant a bomb there without Dims", name);
    }

    std::int32_t m_nIndex = 0;
    LTVector m_vDims;
};
REGISTER_CLASS(C4AreaObject, kProperties);
