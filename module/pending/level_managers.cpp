// Managers of level objects that nobody enters yet.
#include "ai/level/event_objects.h"
#include "ai/level/ladder_area.h"
#include "ai/level/map_tables.h"
#include "ai/level/zones.h"
#include "modes/kings/map_point.h"
#include "modes/wave/buff_manager.h"
#include "shell/numbers.h"
#include "world/camera_point.h"
#include "world/effect_point.h"
#include "world/mounted_object.h"
#include "world/rappel_area.h"

[[gnu::weak]] void CreateAIEventObject() {}
[[gnu::weak]] void DestroyAIEventObject() {}
[[gnu::weak]] void CreateDropBoxHandler() {}
[[gnu::weak]] void DestroyDropBoxHandler() {}
[[gnu::weak]] void CreateCameraEventObject() {}
[[gnu::weak]] void DestroyCameraEventObject() {}
[[gnu::weak]] void SendAIEventStateTo(HCLIENT client) {}
[[gnu::weak]] void SendDropBoxesTo(HCLIENT client, bool joinedLate) {}
[[gnu::weak]] bool g_bUnlimitedTackle = false;
[[gnu::weak]] bool g_bUnlimitedRoundKick = false;

[[gnu::weak]] void LadderAreaTable::Reset() {}
[[gnu::weak]] bool LadderAreaTable::IsInLadderArea(const LTVector& point) const { return false; }
[[gnu::weak]] void AIFlyNodeManager::Clear() {}
[[gnu::weak]] void AIMapNodeManager::Clear() {}
[[gnu::weak]] void AIMapPointManager::Clear() {}
[[gnu::weak]] void AIMapRegionManager::Clear() {}
[[gnu::weak]] void AIRespawnPointManager::Clear() {}
[[gnu::weak]] AIRespawnPointData* AIRespawnPointManager::FindRespawnPoint(int number) { return nullptr; }
[[gnu::weak]] void MoveLimitPointManager::Clear() {}

[[gnu::weak]] CActiveRespawnZoneMgr& CActiveRespawnZoneMgr::GetInstance() {
    static CActiveRespawnZoneMgr manager;
    return manager;
}
[[gnu::weak]] void CActiveRespawnZoneMgr::Clear() {}
[[gnu::weak]] int CActiveRespawnZoneMgr::GetZoneCount() const { return 0; }
[[gnu::weak]] void CActiveRespawnZoneMgr::GetNearIndices(int zone, std::array<int, 4>& out) const {}
[[gnu::weak]] int CActiveRespawnZoneMgr::FindZoneIndex(const std::array<HOBJECT, 5>& containers) const { return -1; }
[[gnu::weak]] CSubAIDodgeZoneMgr& CSubAIDodgeZoneMgr::GetInstance() {
    static CSubAIDodgeZoneMgr manager;
    return manager;
}
[[gnu::weak]] void CSubAIDodgeZoneMgr::Clear() {}
[[gnu::weak]] bool CSubAIDodgeZoneMgr::HasZones() const { return false; }
[[gnu::weak]] int CSubAIDodgeZoneMgr::FindZoneIndex(const std::array<HOBJECT, 5>& containers) const { return -1; }

[[gnu::weak]] void KingsMapPointRegistry::Clear() {}
[[gnu::weak]] void CCameraPointMgr::Reset() {}
[[gnu::weak]] void CCameraPointMgr::Update() {}
[[gnu::weak]] void CCameraPointMgr::SendPointData() {}
[[gnu::weak]] void EffectPointList::Clear() {}
[[gnu::weak]] void EffectPointList::SendPointData() {}
[[gnu::weak]] void BurrowEffectMap::Clear() {}
[[gnu::weak]] void BurrowEffectMap::SendPointData() {}
[[gnu::weak]] CMountedObjectMgr& CMountedObjectMgr::GetInstance() {
    static CMountedObjectMgr manager;
    return manager;
}
[[gnu::weak]] std::span<CMountedObject* const> CMountedObjectMgr::GetMounts() const { return {}; }
[[gnu::weak]] std::uint8_t CMountedObject::GetUser() const { return kNoPlayer; }
[[gnu::weak]] CWeapon* CMountedObject::GetWeapon() const { return nullptr; }
[[gnu::weak]] int CMountedObject::GetMountedType() const { return 0; }
[[gnu::weak]] bool CMountedObject::IsWithinReach(const LTVector& point) const { return true; }
[[gnu::weak]] void CMountedObjectMgr::Clear() {}
[[gnu::weak]] void CMountedObjectMgr::SendInitTo(HCLIENT client) {}
[[gnu::weak]] void SendAllSlidingWallNodes(HCLIENT client) {}

[[gnu::weak]] CBuffManager& CBuffManager::GetInstance() {
    static CBuffManager manager;
    return manager;
}
[[gnu::weak]] CBuffBase* CBuffManager::FindBuffById(std::uint32_t id) { return nullptr; }
[[gnu::weak]] void CBuffManager::Clear() {}
