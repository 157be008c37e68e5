// The server starts and ends.

#include "data/table_memory.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/managers.h"
#include "shell/server_shell.h"

#include <ctime>

namespace {

constexpr float kStepHeight = 66;
constexpr LTVector kGravity{0, -1700, 0};

/// Answers the name of the first interface that the engine doesn't have, else null.
const char* FindMissingInterface() {
    // All four globals are filled before the first test, so several may be null though only one
    // name comes back.
    g_pCommon = g_pServer->Common();
    g_pPhysics = g_pServer->Physics();
    g_pModel = g_pServer->Model();
    g_pSoundMgr = g_pServer->SoundMgr();
    if (!g_pCommon) return "ILTCommon";
    if (!g_pPhysics) return "ILTPhysics";
    if (!g_pModel) return "ILTModel";
    if (!g_pSoundMgr) return "ILTSoundMgr";
    return nullptr;
}

}  // namespace

// The globals point into this object, so they hold only as long as it lives; the destructor's body
// clears them before the members themselves go.
ShellManagers::ShellManagers() {
    g_pCharacterMgr = &characterMgr;
    g_pVoteKickPoll = &voteKickPoll;
    g_pProbabilityTables = &probabilityTables;
}

ShellManagers::~ShellManagers() {
    g_pCharacterMgr = nullptr;
    g_pVoteKickPoll = nullptr;
    g_pProbabilityTables = nullptr;
}

StartResult CLTServerShell::OnServerInitialized(std::uint8_t gameType, bool isServer, bool loadTables,
                                                bool keepGameType) {
    if (!g_pServer) return StartResult::InterfaceMissing;
    m_bIsServer = isServer;
    if (isServer) InitLogger();
    g_pServer->RunConsole("+LockServerFPS 1");
    g_pServer->RunConsole("+BandwidthTargetServer 4096000");
    PrintLogMsg(148);
    g_pSShell = this;

    if (const char* missing = FindMissingInterface()) {
        PrintLog(PrintLevel::Information, "%s interface not properly initialized.\n", missing);
        return StartResult::InterfaceMissing;
    }

    g_pServer->LoadTables();
    // With isServer, loadTables and keepGameType all false, only the two game types named here
    // still load the tables; for others the start goes on without them.
    const bool needsTables =
        isServer || loadTables || keepGameType || IsOneOf(gameType, kGameTypeTutorial, kGameTypeWeaponTraining);
    if (needsTables && !LoadAllTables()) return StartResult::TablesFailed;

    m_pManagers = std::make_unique<ShellManagers>();
    m_nManagerGameType = keepGameType ? gameType : 0;
    m_nPreviousManagerGameType = 0;
    m_bFirstClient = false;
    g_pPhysics->SetStepHeight(kStepHeight);
    g_pPhysics->SetGlobalForce(kGravity);
    SRand(static_cast<std::uint32_t>(std::time(nullptr)));
    g_pServer->SetServerState(ServerState::StageLights, 0);

    // The script VM is made after InitLogger, which releases it when it succeeds. The classes are
    // registered before the scripts that may use them are loaded.
    InitScriptVM();
    RegisterScriptClasses();
    LoadAllScripts();
    return StartResult::Ok;
}

// The order matters: the rule hook runs while the managers still exist, message 149 goes out
// before TermLogger drops the log texts, and g_pSShell is cleared last.
void CLTServerShell::OnServerTerm() {
    RuleHook_OnServerTerm();
    if (g_pRoundMgr) g_pServer->RemoveObject(g_pRoundMgr->m_hObject);
    DeleteModeManagers();
    m_pManagers.reset();
    ClearAllTables();
    g_pServer->ReleaseTables();
    PrintLogMsg(149);
    // Matches InitLogger at the start, which ran under the same condition.
    if (m_bIsServer) TermLogger();
    ReleaseScriptVM();
    g_pSShell = nullptr;
}
