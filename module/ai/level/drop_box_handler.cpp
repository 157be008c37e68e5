#include "ai/level/drop_box_handler.h"

#include "shell/globals.h"
#include "shell/shell_state.h"

AIDropBoxHandler::AIDropBoxHandler() = default;
AIDropBoxHandler::~AIDropBoxHandler() = default;

AIDropBoxHandler* GetDropBoxHandler() {
    return dynamic_cast<AIDropBoxHandler*>(g_pServer->ObjectOf(g_pSShell->m_hDropBoxHandler));
}
