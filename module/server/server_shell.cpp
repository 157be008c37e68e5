/*
 * Keeps the one server shell, built at the first call of GetServerShell, and answers the engine's
 * small questions by passing them on to the globals. Without a round manager a match counts as
 * over.
 */
#include "server/server_shell.h"

#include "rules/round_mgr.h"
#include "server/managers.h"
#include "shell/globals.h"
#include "shell/random.h"

CLTServerShell& GetServerShell() {
    static CLTServerShell shell;
    return shell;
}

// Defaulted here and not in the header, where ShellManagers is only declared: deleting it through
// the unique_ptr needs the whole type.
CLTServerShell::CLTServerShell() = default;
CLTServerShell::~CLTServerShell() = default;
CLTServerShell& CLTServerShell::operator=(CLTServerShell&&) = default;

const char* CLTServerShell::GetInterfaceClassName() { return "CLTServerShell"; }
void CLTServerShell::SRand(std::uint32_t seed) { ::SRand(seed); }
bool CLTServerShell::IsMatchOver() { return !g_pRoundMgr || g_pRoundMgr->IsGameOver(); }
void CLTServerShell::ConsolePrint(std::string_view text) { g_pServer->Print(PrintLevel::Information, text); }
