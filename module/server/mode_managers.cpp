// Managers that exist in some game types only.

#include "ai/level/event_objects.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/skills/skill_manager.h"
#include "modes/kings/map_point.h"
#include "modes/wave/buffs/buff_manager.h"
#include "rules/rule_hooks.h"
#include "server/managers.h"

namespace {

// Owns the managers, while the globals only point at them. Constructing a Reachable sets its
// global and destroying it clears that again, so resetting a pointer here is enough.
struct ModeManagers {
    int gameType = 0;  ///< that they were made for

    std::unique_ptr<Reachable<SkillManager, g_pSkillManager>> skills;
    std::unique_ptr<Reachable<AIMapPointManager, g_pAIMapPointManager>> mapPoints;
    std::unique_ptr<Reachable<AIRespawnPointManager, g_pAIRespawnPointManager>> respawnPoints;
    std::unique_ptr<Reachable<AIMapRegionManager, g_pAIMapRegionManager>> mapRegions;
    std::unique_ptr<Reachable<MoveLimitPointManager, g_pMoveLimitPointManager>> moveLimitPoints;
    std::unique_ptr<Reachable<AIFlyNodeManager, g_pAIFlyNodeManager>> flyNodes;
    std::unique_ptr<Reachable<AIMapNodeManager, g_pAIMapNodeManager>> mapNodes;
    std::unique_ptr<Reachable<KingsMapPointRegistry, g_pKingsMapPointRegistry>> kingsMapPoints;
};

ModeManagers s_Managers;
std::unique_ptr<AIServerObjectManager> s_pAIServerObjectManager;

// An existing manager is emptied and not replaced, so its address and the global stay the same
// from one world to the next.
template <class Manager>
void CreateOrClear(std::unique_ptr<Manager>& manager) {
    if (manager)
        manager->Clear();
    else
        manager = std::make_unique<Manager>();
}

void CreateSkillManager() {
    // Unlike the others, an existing skill manager is kept as it is, without a Clear or a second
    // Init.
    if (s_Managers.skills) return;
    s_Managers.skills =
        std::make_unique<Reachable<SkillManager, g_pSkillManager>>(std::make_unique<ServerSkillCreator>());
    s_Managers.skills->Init();
}

}  // namespace

void CreateModeManagers(int gameType) {
    // This value stands for no game type of its own, so the managers that exist stay untouched.
    if (gameType == kGameTypeOfMap) return;
    if (gameType != s_Managers.gameType) DeleteModeManagers();
    // Must follow DeleteModeManagers, which sets the remembered type back to 0.
    s_Managers.gameType = gameType;

    if (HasMonsters(gameType)) {
        CreateSkillManager();
        CreateOrClear(s_Managers.respawnPoints);
        CreateOrClear(s_Managers.mapRegions);
        CreateOrClear(s_Managers.moveLimitPoints);
        CreateOrClear(s_Managers.flyNodes);
        CreateOrClear(s_Managers.mapNodes);
    }
    if (HasMonsters(gameType) || gameType == kGameTypeEscapeTeamMatch) CreateOrClear(s_Managers.mapPoints);
    if (gameType == kGameTypeKings) CreateOrClear(s_Managers.kingsMapPoints);
}

// Monsters and skills are cleared while all managers still exist; only then does the assignment
// destroy them. The manager of the monsters is merely emptied here, as it has its own pair of
// functions.
void DeleteModeManagers() {
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->Clear();
    if (g_pSkillManager) g_pSkillManager->Shutdown();
    s_Managers = {};
    if (g_pAIMapObjectRegistry) g_pAIMapObjectRegistry->ClearAll();
    CBuffManager::GetInstance().Clear();
    DestroyAIEventObject();
    DestroyDropBoxHandler();
    DestroyCameraEventObject();
}

void CreateAIServerObjectManager(int gameType) {
    // The old one goes first, even if the new game type gets none.
    DeleteAIServerObjectManager();
    if (!HasMonsters(gameType) && gameType != kGameTypeEscapeTeamMatch) return;
    s_pAIServerObjectManager = RuleHook_CreateAIServerObjectManager();
    // The global is set before Init, so code that Init runs can already reach the manager. The
    // hook may return null.
    g_pAIServerObjectManager = s_pAIServerObjectManager.get();
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->Init();
}

void DeleteAIServerObjectManager() {
    // Cleared before the object is destroyed, so that nothing reaches a half-destroyed manager
    // through the global.
    g_pAIServerObjectManager = nullptr;
    s_pAIServerObjectManager.reset();
}
