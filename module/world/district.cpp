/*
 * Keeps a list of numbered parts of the level and answers which of them holds a point. Objects
 * placed in the level add themselves at their initial update, and the manager copies their number,
 * place, rotation and size, so queries don't need the objects any more. The point queries share
 * Find and differ in the range of numbers they accept. The whole list can also be sent to a
 * client.
 */
#include "world/district.h"

#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "world/level_object.h"

#include <algorithm>

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("Index"), Vector("Dims", {}, kPropertyBox),  // a height of less than 1 makes it a sphere of the radius x
};

// Districts with these numbers in between have a meaning of their own.
constexpr int kFirstMarked = 10000, kLastMarked = 11000;
// The limits belong to neither side: side 0 has 11001 to 13999, the other 14001 to 16999.
constexpr int kFirstSide = 11000, kBetweenSides = 14000, kLastSide = 17000;

}  // namespace

class DistrictObject : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        if (!isFromLevel) return;
        info.Read("Index", m_nIndex);
        info.Read("Dims", m_vDims);
    }
    void OnInitialUpdate() override { CDistrictMgr::GetInstance().AddDistrict(m_nIndex, m_hObject, m_vDims); }

    std::int32_t m_nIndex = 0;
    LTVector m_vDims;
};
REGISTER_CLASS(DistrictObject, kProperties);

CDistrictMgr& CDistrictMgr::GetInstance() {
    static CDistrictMgr instance;
    return instance;
}

void CDistrictMgr::Clear() { m_Districts.clear(); }

bool CDistrictMgr::AddDistrict(int index, HOBJECT object, const LTVector& dims) {
    if (!object) return false;
    District& district = m_Districts.emplace_back(District{.m_nIndex = index, .m_vDims = dims});
    g_pServer->GetPosition(object, district.m_vPosition);
    g_pServer->GetRotation(object, district.m_rRotation);
    return true;
}

bool CDistrictMgr::District::Contains(const LTVector& point) const {
    // A z below 1 selects the sphere, for which x alone counts: with an x of 300, a point at a
    // distance of exactly 300 is still inside.
    if (m_vDims.z < 1) return VectorDistance(point, m_vPosition) <= m_vDims.x;
    // The rotation isn't applied; the box lies along the axes of the world.
    return IsPointInBox(point, m_vPosition - m_vDims, m_vPosition + m_vDims);
}

template <class Accepts>
const CDistrictMgr::District* CDistrictMgr::Find(const LTVector& point, Accepts accepts) const {
    // Where districts overlap, the one added first wins among those with an accepted number. So a
    // marked district is found even inside an ordinary one that came earlier.
    const auto found = std::ranges::find_if(
        m_Districts, [&](const District& district) { return accepts(district.m_nIndex) && district.Contains(point); });
    // Points into the list, so it mustn't be kept beyond the next change of it.
    return found != m_Districts.end() ? &*found : nullptr;
}

std::uint16_t CDistrictMgr::FindDistrictAt(const LTVector& point) const {
    const District* const district = Find(point, [](int) { return true; });
    return district ? static_cast<std::uint16_t>(district->m_nIndex) : kNoDistrict;
}

int CDistrictMgr::FindMarkedDistrictAt(const LTVector& point) const {
    const District* const district =
        Find(point, [](std::int16_t index) { return kFirstMarked < index && index < kLastMarked; });
    return district ? static_cast<std::int16_t>(district->m_nIndex) : -1;
}

bool CDistrictMgr::GetSideRotationAt(int side, const LTVector& point, LTRotation& out) const {
    // Every side but 0 gets the second range.
    const int from = side == 0 ? kFirstSide : kBetweenSides;
    const int to = side == 0 ? kBetweenSides : kLastSide;
    const District* const district = Find(point, [=](int index) { return from < index && index < to; });
    // Without a district the caller's rotation stays as it was.
    if (district) out = district->m_rRotation;
    return district != nullptr;
}

bool CDistrictMgr::GetDistrictBox(int index, LTVector& minimum, LTVector& maximum) const {
    const auto found = std::ranges::find(m_Districts, index, &District::m_nIndex);
    if (found == m_Districts.end()) return false;
    // For a sphere too this is the box of the raw dims, in which y and z needn't match the radius.
    minimum = found->m_vPosition - found->m_vDims;
    maximum = found->m_vPosition + found->m_vDims;
    return true;
}

void CDistrictMgr::SendDistrictInfo(HCLIENT client) {
    if (m_Districts.empty()) return;
    MessageWriter message = Pack(MSG_SC_DISTRICTINFO);
    // The number of districts goes first, as the reader can't tell otherwise how many records
    // follow.
    message.WriteBits(static_cast<std::uint32_t>(m_Districts.size()), 16);
    for (const District& district : m_Districts) {
        message.WriteRaw(&district.m_vPosition, 96);
        message.WriteRaw(&district.m_vDims, 96);
        message.WriteBits(static_cast<std::uint32_t>(district.m_nIndex), 8);
    }
    SendToClient(message, client);
}
