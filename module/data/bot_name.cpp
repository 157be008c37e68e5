/*
 * Keeps the names for bots in one global table and hands them out by index, with all loading left
 * to DataTable. Before a load and after a clear the count is 0 and a lookup gives null.
 */
#include "data/bot_name.h"

#include "data/data_table.h"
#include "data/host_tables.h"

namespace {

class BotNameTable : public DataTable<BotNameBute> {
public:
    BotNameTable()
        : DataTable({.name = "CBotNameButeMgr",
                     .file = "rez\\butes\\bf018.ltc",
                     .key = "BotNameInfo",
                     .failure = "BOTNAME_BUTE_FILE Loading Failed",
                     .hostTable = kBotNameTable,
                     .slots = kMaxBotNames}) {}

    // A row has the name in column 0.
    void Read(RecordReader& from, BotNameBute& bot) override { from.Read(bot.Name, "BotName", 0); }
} g_Names;

}  // namespace

bool LoadBotNameTable() { return g_Names.Load(); }
void ClearBotNameTable() { g_Names.Clear(); }
int GetBotNameCount() { return g_Names.GetCount(); }
const BotNameBute* GetBotName(int index) { return g_Names.Get(index); }
