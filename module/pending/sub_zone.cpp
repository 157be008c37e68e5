/*
 * Runs the sub-zone manager as a single object that records no zones, so lookups find nothing and
 * no object is in an acceleration zone.
 */
#include "world/sub_zone.h"

[[gnu::weak]] CSubZoneMgr& CSubZoneMgr::GetInstance() {
    static CSubZoneMgr object;
    return object;
}
[[gnu::weak]] void CSubZoneMgr::ReadHostValues() {}
[[gnu::weak]] void CSubZoneMgr::Clear() {}
[[gnu::weak]] void CSubZoneMgr::AddZone(HOBJECT zone, const SubZoneProps& props) {}
[[gnu::weak]] HOBJECT CSubZoneMgr::PickTopPriorityZone(std::span<const HOBJECT> containers) const { return {}; }
// On false, props is left as the caller passed it, so its content must not be taken for zone data.
[[gnu::weak]] bool CSubZoneMgr::GetZoneProps(HOBJECT zone, SubZoneProps& props) const { return false; }
[[gnu::weak]] bool CSubZoneMgr::GetObjectZoneProps(HOBJECT object, SubZoneProps& props) const { return false; }
[[gnu::weak]] bool CSubZoneMgr::IsInAccelerationZone(HOBJECT object) const { return false; }
[[gnu::weak]] void CSubZoneMgr::ChangeZoneProps(HOBJECT zone, const GAMEPROTO_SC_CHANGE_ZONE_PROPS& change,
                                                HCLIENT client) {}
