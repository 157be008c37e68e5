#include "nav/nav_mesh_manager.h"

[[gnu::weak]] void NavMeshManager::ReleaseAll() {}
[[gnu::weak]] bool NavMeshManager::LoadNavMesh(DataStream&, float, unsigned) { return false; }
[[gnu::weak]] bool NavMeshManager::LoadPolygonGroups(DataStream&, unsigned) { return false; }
[[gnu::weak]] void NavMeshManager::SetWorldOffset(const LTVector&) {}
[[gnu::weak]] bool NavMeshManager::ApplyGroupCommand(std::span<const std::byte>, unsigned) { return false; }
[[gnu::weak]] void NavMeshManager::OpenPolygonGroup(int, unsigned) {}
[[gnu::weak]] void NavMeshManager::ClosePolygonGroup(int, unsigned) {}

// Without meshes every way is straight, and every place can be reached.

[[gnu::weak]] bool NavMeshManager::FindStraightPath(const LTVector& from, const LTVector& to, unsigned, int,
                                                    std::span<const std::uint32_t>, std::span<const int>) {
    resultPoints.assign({from, to});
    pointFlags.assign(2, 0);
    linkVectors.assign(2, {});
    linkKeys.assign(2, -1);
    return true;
}
[[gnu::weak]] bool NavMeshManager::FindPathPoints(const LTVector& from, const LTVector& to, unsigned) {
    resultPoints.assign({from, to});
    return true;
}
[[gnu::weak]] bool NavMeshManager::HasPath(const LTVector&, const LTVector&, unsigned) { return true; }
[[gnu::weak]] bool NavMeshManager::FindNearestPoly(const LTVector&, unsigned) { return true; }
[[gnu::weak]] bool NavMeshManager::IsPointBlocked(const LTVector&, unsigned) { return false; }
[[gnu::weak]] bool NavMeshManager::GetLinkInfo(int, int, float&, float&, float&, float&, float&, unsigned) {
    return false;
}
[[gnu::weak]] void NavMeshManager::SetToolMode(unsigned, unsigned) {}
[[gnu::weak]] void NavMeshManager::SetWallSearchRadius(float, unsigned) {}
[[gnu::weak]] bool NavMeshManager::IsGroupFlagSet(int, unsigned) { return false; }
[[gnu::weak]] bool NavMeshManager::GetSearchFlagA(unsigned) { return true; }
[[gnu::weak]] bool NavMeshManager::GetSearchFlagB(unsigned) { return false; }
[[gnu::weak]] bool NavMeshManager::GetSearchFlagC(unsigned) { return false; }
[[gnu::weak]] Sample_SoloMeshSimple* NavMeshManager::GetSample(unsigned) {
    static Sample_SoloMeshSimple sample;
    return &sample;
}
[[gnu::weak]] int Sample_SoloMeshSimple::GetPathPointCount() const { return 2; }
[[gnu::weak]] bool Sample_SoloMeshSimple::IsGroupUsable(int) const { return true; }

[[gnu::weak]] std::string MakeRefFileName(std::string_view) { return {}; }
