// The navigation files that belong to a map.
#include "data/map_bute.h"
#include "nav/nav_mesh_manager.h"
#include "rules/rule_selector.h"
#include "shell/byte_reader.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <set>

namespace {

// Slot 0 has the plain name and slot 1 the number 2, so 1 doesn't occur: for a map file a.obj.nav,
// slot 1 has a.obj.nav2 and its walls a.obj.nav2_wall. The rules get the name last, when its
// ending is complete.
std::string GetNavigationFile(const MapBute& map, unsigned slot, bool wall) {
    const int number = slot == 0 ? 0 : static_cast<int>(slot) + 1;
    std::string file(map.MapNaviFileName.View());
    if (number != 0) file += std::to_string(number);
    if (wall) file += "_wall";
    GameRuleSelector::GetInstance().ApplyHardNavMeshFileName(file, map.MapRuleSubType, number, wall);
    return file;
}

/// Once for each file: the slots share that of the groups.
void TellProblem(const std::string& file, std::set<std::string>& told) {
    const std::string& problem = g_pNavMeshManager->problem;
    if (!problem.empty() && told.insert(file).second) PrintLog(PrintLevel::Error, "Navigation: %s %s", file, problem);
}

void LoadNavigationSlot(const MapBute& map, unsigned slot, std::set<std::string>& told) {
    const std::string meshName = GetNavigationFile(map, slot, false);
    const std::unique_ptr<DataStream> mesh = g_pServer->OpenDataFile(meshName);
    if (!mesh) {
        // Slot 0 alone must have a mesh; the others are optional. Without one, the slot's groups
        // and walls aren't looked for either.
        if (slot == 0) PrintLog(PrintLevel::Error, "Navigation: there is no %s", meshName);
        return;
    }
    g_pNavMeshManager->LoadNavMesh(*mesh, 1, slot);
    TellProblem(meshName, told);
    const std::string groupName = MakeRefFileName(meshName);
    // Goes through all slots filled so far, not just the present one. The shift binds tighter than
    // the mask: with the bits 101, slots 0 and 2 are filled. The file is opened anew for each, so
    // that each reads it from the start.
    for (unsigned filled = 0; filled < NavMeshManager::kSlots; ++filled) {
        const bool isFilled = g_pNavMeshManager->filledSlots >> filled & 1;
        const auto groups = isFilled ? g_pServer->OpenDataFile(groupName) : nullptr;
        if (!groups) continue;
        g_pNavMeshManager->LoadPolygonGroups(*groups, filled);
        TellProblem(groupName, told);
    }
    g_pNavMeshManager->SetWorldOffset(GetShellMapOffset());

    const std::string wallName = GetNavigationFile(map, slot, true);
    const std::unique_ptr<DataStream> wall = g_pServer->OpenDataFile(wallName);
    if (!wall) return;
    g_pNavMeshManager->ApplyGroupCommand(ReadWhole<std::vector<std::byte>>(*wall), slot);
    TellProblem(wallName, told);
}

}  // namespace

NavMeshManager* GetNavigationManager() { return g_pNavMeshManager; }

void LoadMapNavigation() {
    if (!g_pNavMeshManager) return;
    // Stands before the check of the map, so that one without navigation doesn't keep the meshes
    // of the map before.
    g_pNavMeshManager->ReleaseAll();
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map || map->MapNaviFileName.empty()) return;
    ++g_pNavMeshManager->generation;
    // Lives for one load, so the next one reports the same file again.
    std::set<std::string> told;
    for (unsigned slot = 0; slot < NavMeshManager::kSlots; ++slot) LoadNavigationSlot(*map, slot, told);
}
