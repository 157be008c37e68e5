#include "world/map_region.h"

[[gnu::weak]] void CMapRegionMgr::Reset() {}
[[gnu::weak]] const MapRegionRecord* CMapRegionMgr::FindRegion(std::string_view name) const { return nullptr; }
[[gnu::weak]] void CMapRegionMgr::SetShowAllPlayerRadar(bool show) {}
[[gnu::weak]] void CMapRegionMgr::ResetRadarTimer() {}
[[gnu::weak]] void CMapRegionMgr::Update() {}
[[gnu::weak]] void CMapRegionMgr::UpdateRadar() {}
[[gnu::weak]] bool CMapRegionMgr::CheckEscapeRegion() { return false; }
[[gnu::weak]] int CMapRegionMgr::GetPlayerCountBucket() const { return 0; }
