// The managers that the shell owns. Everybody else reaches them through globals.h.
#pragma once

#include "ai/level/ladder_area.h"
#include "ai/level/map_object_registry.h"
#include "character/character_mgr.h"
#include "equipment/special_weapons.h"
#include "nav/nav_mesh_manager.h"
#include "rules/vote_kick.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/random.h"
#include "world/camera_point.h"
#include "world/effect_point.h"
#include "world/map_region.h"
#include "world/start_point.h"

/// A manager that a global names as long as it exists.
template <class Manager, Manager*& global>
struct Reachable : Manager {
    template <class... Args>
    explicit Reachable(Args&&... args) : Manager(std::forward<Args>(args)...) {
        global = this;
    }
    ~Reachable() { global = nullptr; }
    Reachable(const Reachable&) = delete;
    Reachable& operator=(const Reachable&) = delete;
};

/// Those that exist as long as a server runs.
struct ShellManagers {
    Reachable<NavMeshManager, g_pNavMeshManager> navMeshes;
    Reachable<CAIMapObjectRegistry, g_pAIMapObjectRegistry> aiMapObjects;
    Reachable<GameStartPoint, g_pGameStartPoint> startPoint;
    Reachable<CCharacterMgr, g_pCharacterMgr> characters;
    Reachable<LadderAreaTable, g_pLadderAreaTable> ladderAreas;
    Reachable<VoteKickPoll, g_pVoteKickPoll> voteKickPoll;
    Reachable<CMapRegionMgr, g_pMapRegionMgr> mapRegions;
    Reachable<CCameraPointMgr, g_pCameraPointMgr> cameraPoints;
    Reachable<EffectPointList, g_pEffectPointList> effectPoints;
    Reachable<BurrowEffectMap, g_pBurrowEffectMap> burrowEffects;
    Reachable<ProbabilityTables, g_pProbabilityTables> probabilityTables;
    Reachable<CSpecialWeaponMgr, g_pSpecialWeaponMgr> specialWeapons;
};

// Those that only some game types have.

/// Matches against monsters, which find their way on navigation meshes.
constexpr bool HasMonsters(int gameType) { return IsAIGameType(gameType) || gameType == kGameTypeWave; }

/// Before a world starts. Managers of another game type go; those that exist already are emptied.
void CreateModeManagers(int gameType);
void DeleteModeManagers();

/// The manager of the monsters belongs to one world.
void CreateAIServerObjectManager(int gameType);
void DeleteAIServerObjectManager();

/// The world's round manager and its bomb.
void RemoveRoundMgr();
/// All that a world leaves behind when its objects are gone.
void ForgetWorld();
