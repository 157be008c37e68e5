/*
 * Loads and clears the data tables through one array of function pairs, and hands out the memory
 * of a single table by its kind. Loading walks the places of the array in a shuffled order and
 * stops at the first table that fails; clearing walks them in fixed order and empties the
 * CFileMappingTester at the end. The memory lookup doesn't use the array: it turns a kind into a
 * name and asks DataTableBase for the table of that name.
 */
#include "data/basic_player_info.h"
#include "data/bot_name.h"
#include "data/character_type.h"
#include "data/data_table.h"
#include "data/distribution_box_bute.h"
#include "data/ep_bute.h"
#include "data/file_mapping.h"
#include "data/gp_bute.h"
#include "data/item_bute.h"
#include "data/item_model_bute.h"
#include "data/map_bute.h"
#include "data/match_item_bute.h"
#include "data/mission_bute.h"
#include "data/model_bute.h"
#include "data/nano_character_bute.h"
#include "data/sound_bute.h"
#include "data/table_memory.h"
#include "data/texture_bute.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "shell/random.h"

#include <array>
#include <numeric>

namespace {

struct TableEntry {
    bool (*load)();
    void (*clear)();
};

/// Some places have no table.
constexpr int kPlaces = 28;
// A place that isn't assigned here keeps two null pointers, so both loops have to test a pointer
// before they call it. The array is built at compile time, so an index of 28 or more doesn't
// compile.
constexpr std::array<TableEntry, kPlaces> kTables = [] {
    std::array<TableEntry, kPlaces> tables{};
    tables[0] = {LoadWeaponButeTable, ClearWeaponButeTable};
    tables[1] = {LoadBasicPlayerInfoTable, ClearBasicPlayerInfoTable};
    tables[3] = {LoadSoundButeTable, ClearSoundButeTable};
    tables[4] = {LoadModelButeTable, ClearModelButeTable};
    tables[7] = {LoadItemButeTable, ClearItemButeTable};
    tables[8] = {LoadMapButeTable, ClearMapButeTable};
    tables[10] = {LoadCharacterTypeTable, ClearCharacterTypeTable};
    tables[16] = {LoadPublicItemButeTable, ClearPublicItemButeTable};
    tables[17] = {LoadTextureButeTable, ClearTextureButeTable};
    tables[20] = {LoadMissionButeTable, ClearMissionButeTable};
    tables[21] = {LoadEPButeTable, ClearEPButeTable};
    tables[22] = {LoadGPButeTable, ClearGPButeTable};
    tables[23] = {LoadBotNameTable, ClearBotNameTable};
    tables[24] = {LoadMatchItemButeTable, ClearMatchItemButeTable};
    tables[25] = {LoadTPButeTable, ClearTPButeTable};
    tables[26] = {LoadNanoCharacterButeTable, ClearNanoCharacterButeTable};
    tables[27] = {LoadDistributionBoxTable, ClearDistributionBoxTable};
    return tables;
}();

/// The shared name of a table by its kind, null for the private item tables.
const char* TableName(int kind) {
    switch (kind) {
        case kTableBotNames: return "CBotNameButeMgr";
        case kTableCharacterTypes: return "CCharacterTypeButeMgr";
        case kTableBasicPlayerInfo: return "CBasicPlayerInfoButeMgr";
        case kTableExperience: return "CEPButeMgr";
        case kTableGamePoints: return "CGPButeMgr";
        case kTableMaps: return "CMapButeMgr";
        case kTableMissions: return "CMissionButeMgr";
        case kTableModelNodes: return "CModelButeMgr";
        case kTablePublicItems: return "CPublicItemButeMgr";
        // Other kinds without a fixed name end here too, and GetTableMemory then gives an empty
        // span.
        default: return nullptr;
    }
}

}  // namespace

/// The order is another one each time: no table may rely on what another one has loaded.
bool LoadAllTables() {
    std::array<std::size_t, kPlaces> order;
    std::iota(order.begin(), order.end(), std::size_t{0});
    // A swap keeps each place in the row exactly once, even when both numbers are equal, so no
    // table is skipped or loaded twice.
    for (int i = 0; i < 2 * kPlaces; ++i) {
        const int first = GetRandomInt(0, kPlaces - 1);
        const int second = GetRandomInt(0, kPlaces - 1);
        std::swap(order[static_cast<std::size_t>(first)], order[static_cast<std::size_t>(second)]);
    }
    // A place without a loader counts as loaded. The first false ends the walk: tables behind it
    // aren't loaded, and those before it stay loaded until they are cleared.
    return std::ranges::all_of(order, [](std::size_t place) {
        const TableEntry& table = kTables[place];
        return !table.load || table.load();
    });
}

void ClearAllTables() {
    for (const TableEntry& table : kTables) {
        if (table.clear) table.clear();
    }
    CFileMappingTester::GetInstance().Clear();
}

// The two private kinds take their name from the key of the manager for type 5 or 6; a key of 12
// gives "CPrivateItemButeMgr12". Without a manager, a known name or a table found by it, the span
// is empty.
std::span<const std::byte> GetTableMemory(int kind) {
    std::string name;
    if (kind == kTablePrivateItems5 || kind == kTablePrivateItems6) {
        const CPrivateItemButeMgr* const items = GetPrivateItemTableByButeType(kind == kTablePrivateItems5 ? 5 : 6);
        if (items) name = "CPrivateItemButeMgr" + std::to_string(items->GetKey());
    } else if (const char* const known = TableName(kind)) {
        name = known;
    }
    const DataTableBase* const table = name.empty() ? nullptr : DataTableBase::Find(name);
    if (!table) return {};
    const std::span<const std::byte> memory = table->GetMemory();
    // Only the bytes of the first basic player record are given out. The minimum is needed because
    // first() must not ask for more than the span holds.
    return kind == kTableBasicPlayerInfo ? memory.first(std::min(memory.size(), sizeof(BasicPlayerInfoBute))) : memory;
}
