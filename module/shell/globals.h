#pragma once

#include "engine/server.h"

class CRoundMgr;
class CCharacterMgr;
class CLTServerShell;

extern ILTServer* g_pServer;
extern ILTCommon* g_pCommon;
extern ILTPhysics* g_pPhysics;
extern ILTModel* g_pModel;
extern CRoundMgr* g_pRoundMgr;
extern CLTServerShell* g_pSShell;
