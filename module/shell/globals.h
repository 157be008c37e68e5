// The engine's interfaces, and every manager that the shell makes or holds. All are null while there is none.
#pragma once

#include "engine/server.h"
#include "shell/shell_state.h"

class AIFlyNodeManager;
class AIMapNodeManager;
class AIMapPointManager;
class AIMapRegionManager;
class AIRespawnPointManager;
class AIServerObjectManager;
class BurrowEffectMap;
class CAIMapObjectRegistry;
class CCameraPointMgr;
class CCharacterMgr;
class CMapRegionMgr;
class CRoundMgr;
class CSpecialWeaponMgr;
class EffectPointList;
class GameStartPoint;
class KingsMapPointRegistry;
class LadderAreaTable;
class MoveLimitPointManager;
class NavMeshManager;
class ProbabilityTables;
class SkillManager;
class VoteKickPoll;
struct ShellState;

// Of the engine, from the server's start on.
extern ILTServer* g_pServer;
extern ILTCommon* g_pCommon;
extern ILTPhysics* g_pPhysics;
extern ILTModel* g_pModel;
extern ILTSoundMgr* g_pSoundMgr;

// From the server's start to its end.
extern ShellState* g_pSShell;
extern CCharacterMgr* g_pCharacterMgr;
extern GameStartPoint* g_pGameStartPoint;  ///< ask GetGameStartPoint: a mode may have its own
extern NavMeshManager* g_pNavMeshManager;
extern LadderAreaTable* g_pLadderAreaTable;
extern VoteKickPoll* g_pVoteKickPoll;
extern CAIMapObjectRegistry* g_pAIMapObjectRegistry;
extern CMapRegionMgr* g_pMapRegionMgr;
extern CCameraPointMgr* g_pCameraPointMgr;
extern EffectPointList* g_pEffectPointList;
extern BurrowEffectMap* g_pBurrowEffectMap;
extern ProbabilityTables* g_pProbabilityTables;
extern CSpecialWeaponMgr* g_pSpecialWeaponMgr;

/// From the start of the world. It enters and leaves by itself.
extern CRoundMgr* g_pRoundMgr;

// Only in game types that need them.
extern AIServerObjectManager* g_pAIServerObjectManager;
extern SkillManager* g_pSkillManager;
extern AIMapPointManager* g_pAIMapPointManager;
extern AIRespawnPointManager* g_pAIRespawnPointManager;
extern AIMapRegionManager* g_pAIMapRegionManager;
extern MoveLimitPointManager* g_pMoveLimitPointManager;
extern AIFlyNodeManager* g_pAIFlyNodeManager;
extern AIMapNodeManager* g_pAIMapNodeManager;
extern KingsMapPointRegistry* g_pKingsMapPointRegistry;
