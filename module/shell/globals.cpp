/*
 * Holds the one definition of each pointer that globals.h declares. Nothing here makes or frees
 * what they point to. A null constant needs no code at start-up, so they are already null when
 * constructors of static objects in other files run, whatever their order.
 */
#include "shell/globals.h"

#include "shell/shell_state.h"

ILTServer* g_pServer = nullptr;
ILTCommon* g_pCommon = nullptr;
ILTPhysics* g_pPhysics = nullptr;
ILTModel* g_pModel = nullptr;
ILTSoundMgr* g_pSoundMgr = nullptr;

ShellState* g_pSShell = nullptr;
// A pointer needs only the forward declaration of its class, so a new manager takes a line here
// and its extern in globals.h, not its header.
CCharacterMgr* g_pCharacterMgr = nullptr;
GameStartPoint* g_pGameStartPoint = nullptr;
NavMeshManager* g_pNavMeshManager = nullptr;
LadderAreaTable* g_pLadderAreaTable = nullptr;
VoteKickPoll* g_pVoteKickPoll = nullptr;
CAIMapObjectRegistry* g_pAIMapObjectRegistry = nullptr;
CMapRegionMgr* g_pMapRegionMgr = nullptr;
CCameraPointMgr* g_pCameraPointMgr = nullptr;
EffectPointList* g_pEffectPointList = nullptr;
BurrowEffectMap* g_pBurrowEffectMap = nullptr;
ProbabilityTables* g_pProbabilityTables = nullptr;
CSpecialWeaponMgr* g_pSpecialWeaponMgr = nullptr;
CRoundMgr* g_pRoundMgr = nullptr;
AIServerObjectManager* g_pAIServerObjectManager = nullptr;
SkillManager* g_pSkillManager = nullptr;
AIMapPointManager* g_pAIMapPointManager = nullptr;
AIRespawnPointManager* g_pAIRespawnPointManager = nullptr;
AIMapRegionManager* g_pAIMapRegionManager = nullptr;
MoveLimitPointManager* g_pMoveLimitPointManager = nullptr;
AIFlyNodeManager* g_pAIFlyNodeManager = nullptr;
AIMapNodeManager* g_pAIMapNodeManager = nullptr;
KingsMapPointRegistry* g_pKingsMapPointRegistry = nullptr;
