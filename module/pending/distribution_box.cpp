#include "equipment/distribution_box.h"

[[gnu::weak]] CDistributionBoxMgr& CDistributionBoxMgr::Instance() {
    static CDistributionBoxMgr object;
    return object;
}
[[gnu::weak]] bool CDistributionBoxMgr::LoadBoxStartPoints() { return false; }
[[gnu::weak]] void CDistributionBoxMgr::Init(bool keepPool) {}
[[gnu::weak]] void CDistributionBoxMgr::InitVazu6() {}
[[gnu::weak]] void CDistributionBoxMgr::Update() {}
[[gnu::weak]] void CDistributionBoxMgr::UpdateVazu6() {}
[[gnu::weak]] bool CDistributionBoxMgr::SpawnBoxes(int count) { return false; }
[[gnu::weak]] void CDistributionBoxMgr::SpawnBoxAt(int definition, const LTVector& position, const LTRotation& rotation,
                                                   std::span<const HCLIENT> clients) {}
[[gnu::weak]] BoxResult CDistributionBoxMgr::PickUpBox(int id, std::uint8_t slot) { return {}; }
[[gnu::weak]] void CDistributionBoxMgr::SendAllBoxes(HCLIENT client) {}
[[gnu::weak]] CDistributionBox* CDistributionBoxMgr::FindBox(int id) { return nullptr; }
[[gnu::weak]] void CDistributionBoxMgr::Reset() {}
