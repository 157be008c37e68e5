#include "server/server_shell.h"

#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "server/managers.h"
#include "shell/globals.h"
#include "shell/random.h"

CLTServerShell& GetServerShell() {
    static CLTServerShell shell;
    return shell;
}

CLTServerShell::CLTServerShell() = default;
CLTServerShell::~CLTServerShell() = default;
CLTServerShell& CLTServerShell::operator=(CLTServerShell&&) = default;

const char* CLTServerShell::GetInterfaceClassName() { return "CLTServerShell"; }
void CLTServerShell::SRand(std::uint32_t seed) { ::SRand(seed); }
bool CLTServerShell::IsMatchOver() { return !g_pRoundMgr || g_pRoundMgr->IsGameOver(); }
void CLTServerShell::ConsolePrint(std::string_view text) { g_pServer->Print(PrintLevel::Information, text); }

int MapRuleTypeToGameType(int ruleType) {
    static constexpr std::uint8_t kGameTypes[] = {1,  4,  2,  0,  3,  10, 6,  6,  6,  5,  7,  9,  11, 12,
                                                  13, 14, 0,  0,  15, 16, 17, 18, 19, 20, 21, 22, 23, 24,
                                                  25, 26, 27, 28, 29, 30, 32, 31, 33, 34, 35, 36};
    return ruleType >= 0 && ruleType < static_cast<int>(std::size(kGameTypes)) ? kGameTypes[ruleType] : 0;
}
