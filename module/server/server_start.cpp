// The server starts and ends.

#include "bots/bot_path_script.h"
#include "bots/table_agent.h"
#include "cheat/game_option.h"
#include "data/ini_reader.h"
#include "data/table_memory.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "server/managers.h"
#include "server/server_shell.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "world/sub_zone.h"

#include <ctime>

namespace {

constexpr float kStepHeight = 66;
constexpr LTVector kGravity{0, -1700, 0};

// A file that can't be loaded counts as a setting of 0. The path is relative to the working
// directory, and the file is read anew at each call.
bool IsSet(const char* setting) {
    CIniReader file;
    return file.Load(".\\Setting.ini", CIniReader::Echo::Off) && file.GetInt("GameMgmt", setting) != 0;
}

bool IsThere(const void* engineInterface, const char* name) {
    if (!engineInterface) PrintLog(PrintLevel::Information, "%s interface not properly initialized.\n", name);
    return engineInterface != nullptr;
}

// All four globals are filled before the first is checked. The check stops at the first one
// missing, so only that one is logged.
bool CheckEngineInterfaces() {
    g_pCommon = g_pServer->Common();
    g_pPhysics = g_pServer->Physics();
    g_pModel = g_pServer->Model();
    g_pSoundMgr = g_pServer->SoundMgr();
    return IsThere(g_pCommon, "ILTCommon") && IsThere(g_pPhysics, "ILTPhysics") && IsThere(g_pModel, "ILTModel") &&
           IsThere(g_pSoundMgr, "ILTSoundMgr");
}

/// A line for each way in which tables are shared.
void LogForSharing(LogMessage message) {
    if (g_pServer->IsTableMappingOn()) PrintLogMsg(message);
    if (g_pServer->IsSharedBlockOn()) PrintLogMsg(message);
}

void LoadEngineTables() {
    // Asked once, so that the start and the end line are written as a pair or not at all.
    const bool isShared = g_pServer->IsSharedBlockOn();
    if (isShared) PrintLog(PrintLevel::Information, "<SharedMemory>TableLoad Start");
    g_pServer->LoadTables();
    if (isShared) PrintLog(PrintLevel::Information, "<SharedMemory>TableLoad End");
}

/// Of the two ways a server uses one at most.
void JoinTableMapping() {
    if (g_pServer->IsSharedBlockOn() || !IsSet("SharedMemory")) return;
    g_pServer->SetTableMappingOn();
    PrintLogMsg(kLogTablesLoadStarts);
}

}  // namespace

StartResult CLTServerShell::OnServerInitialized(std::uint8_t gameType, bool isServer, bool loadTables,
                                                bool keepGameType) {
    if (!g_pServer) return StartResult::InterfaceMissing;
    *this = CLTServerShell();
    // Set only after the assignment above, which puts every member back to its first value and
    // would wipe it. OnServerTerm reads it to close the logger that was opened here.
    m_bIsServer = isServer;
    if (isServer) InitLogger();
    g_pServer->RunConsole("+LockServerFPS 1");
    g_pServer->RunConsole("+BandwidthTargetServer 4096000");
    PrintLogMsg(kLogServerStarts);
    g_pSShell = this;
    if (!CheckEngineInterfaces()) return StartResult::InterfaceMissing;

    // Has to come before LoadEngineTables and JoinTableMapping, which both ask whether the shared
    // block is on. So when both settings are given, this one goes first. The publisher passes true
    // where the server passes false.
    if (isServer && IsSet("SharedMemoryEx")) {
        g_pServer->SetSharedBlockOn(false);
        PrintLogMsg(kLogTablesLoadStarts);
    }
    LoadEngineTables();
    if (isServer) JoinTableMapping();
    // Without any of these reasons the start goes on with no tables of the module: a tutorial
    // loads them even when `isServer` and both flags are false, while another game type doesn't.
    const bool needsTables =
        isServer || loadTables || keepGameType || IsOneOf(gameType, kGameTypeTutorial, kGameTypeWeaponTraining);
    if (needsTables && !LoadAllTables()) {
        LogForSharing(kLogTablesNotLoaded);
        return StartResult::TablesFailed;
    }
    LogForSharing(kLogTablesLoaded);
    if (g_pServer->IsTableMappingOn()) PrintLogMsg(kLogTablesLoadEnds);

    CSubZoneMgr::GetInstance().ReadHostValues();
    m_pManagers = std::make_unique<ShellManagers>();
    if (keepGameType) m_nManagerGameType = gameType;
    g_pPhysics->SetStepHeight(kStepHeight);
    g_pPhysics->SetGlobalForce(kGravity);
    ::SRand(static_cast<std::uint32_t>(std::time(nullptr)));
    if (isServer) CGameOption::GetInstance().Load();
    g_pServer->SetServerState(ServerState::StageLights, 0);

    // The order is fixed: the machine first, then the classes, then the scripts, which are
    // executed while they load and may name those classes at once.
    InitScriptVM();
    RegisterScriptClasses();
    LoadAllScripts();
    return StartResult::Ok;
}

// `share` runs after the interfaces are checked and before anything is loaded, so that the tables
// are loaded in the chosen way. If the engine's tables fail, the module's own aren't tried.
StartResult CLTServerShell::PublishTables(void (*share)()) {
    if (!g_pServer) return StartResult::InterfaceMissing;
    g_pSShell = this;
    if (!CheckEngineInterfaces()) return StartResult::InterfaceMissing;
    share();
    return g_pServer->LoadTables() && LoadAllTables() ? StartResult::Ok : StartResult::TablesFailed;
}

StartResult CLTServerShell::StartTablePublisher() {
    return PublishTables([] { g_pServer->SetTableMappingOn(); });
}

StartResult CLTServerShell::StartTablePublisherEx() {
    return PublishTables([] { g_pServer->SetSharedBlockOn(true); });
}

void CLTServerShell::OnServerTerm() {
    RuleHook_OnServerTerm();
    // A start that ended early, at the tables for example, has made no managers, and then there is
    // no world to forget.
    if (m_pManagers) ForgetWorld();
    DeleteModeManagers();
    DeleteAIServerObjectManager();
    m_pManagers.reset();
    ClearAllTables();  // only now that nobody holds a record any more
    g_pServer->ReleaseTables();
    PrintLogMsg(kLogServerEnds);
    // Last use of the logger, after the closing line is written; it matches InitLogger, which also
    // ran only for a server.
    if (m_bIsServer) TermLogger();

    ReleaseScriptVM();
    TableAgent::BotRoomDataAgent::DeleteInstance();
    TableAgent::BotTableHostAgent::DeleteInstance();
    AIBotPathScriptManager::DeleteInstance();
    g_pSShell = nullptr;
}
