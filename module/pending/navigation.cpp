#include "nav/bot_path_script.h"
#include "nav/nav_mesh_manager.h"

[[gnu::weak]] void NavMeshManager::ReleaseAll() {}
[[gnu::weak]] bool NavMeshManager::LoadNavMesh(DataStream&, float, unsigned) { return false; }
[[gnu::weak]] bool NavMeshManager::LoadPolygonGroups(DataStream&, unsigned) { return false; }
[[gnu::weak]] void NavMeshManager::SetWorldOffset(const LTVector&) {}
[[gnu::weak]] bool NavMeshManager::ApplyGroupCommand(std::span<const std::byte>, unsigned) { return false; }
[[gnu::weak]] void NavMeshManager::OpenPolygonGroup(int, unsigned) {}
[[gnu::weak]] void NavMeshManager::ClosePolygonGroup(int, unsigned) {}
[[gnu::weak]] std::string MakeRefFileName(std::string_view) { return {}; }

[[gnu::weak]] void AIBotPathScriptManager::DeleteInstance() {}
