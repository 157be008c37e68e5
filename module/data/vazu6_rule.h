// The tuning of the Vazu6 match.
#pragma once

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"

/// Every value of it is 0 without the table.
inline HostRow GetVazu6Rule() {
    const HostTable* const table = g_pServer->GetHostTable(kVazu6Table);
    return table ? table->GetRowAt(0) : HostRow{};
}
