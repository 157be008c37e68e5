/*
 * Asks the host's options table for a switch; without that table, options count as off.
 */
#include "data/host_tables.h"

#include "engine/host_table.h"
#include "shell/globals.h"

bool IsHostOptionOn(const char* option) {
    const HostTable* const options = g_pServer->GetHostTable(kOptionsTable);
    return options && options->GetBool(option);
}
