/*
 * Scans the control table from top to bottom and turns the rows that match both the map and the
 * control set into records of their own behind shared pointers. The map is checked before the scan
 * starts.
 */
#include "ai/manager/control_rows.h"

#include "data/host_tables.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "engine/host_table.h"
#include "shell/globals.h"

namespace {

AICreateRecord ReadRow(HostRow row) {
    // Columns are looked up by name, but the initializers must follow the order of the fields in
    // AICreateRecord. The barrier stage is cut to 8 bits, so it has to stay within 0 to 255.
    return {
        .nControlSet = row.Int("control_set"),
        .nMapIndex = row.Int("map"),
        .nControlType = row.Int("control_type"),
        .nControlKey = row.Int("control_key"),
        .nRound = row.Int("round"),
        .nSpawnParam = row.Int("spawn_param"),
        .nObjectTypeId = row.Int("object_type_id"),
        .nStatId = row.Int("stat_id"),
        .nAITableIndex = row.Int("ai_table_index"),
        .nWeaponId = row.Int("weapon_id"),
        .nCount = row.Int("count"),
        .eStartState = row.Int("start_state"),
        .nDestinationKey = row.Int("destination_key"),
        .nSpawnMoveMode = row.Int("spawn_move_mode"),
        .nLinkedAIIndex = row.Int("linked_ai_index"),
        .nTimeMode = row.Int("time_mode"),
        .nTimeValue = row.Int("time_value"),
        .fRespawnInterval = row.Real("respawn_interval"),
        .bScoreDamage = row.Bool("score_damage"),
        .nBurrowKey = row.Int("burrow_key"),
        .anChainTuningIds = {row.Int("chain_tuning_id_0"), row.Int("chain_tuning_id_1"), row.Int("chain_tuning_id_2")},
        .nWaitGroupKey = row.Int("wait_group_key"),
        .nBarrierStage = static_cast<std::uint8_t>(row.Int("barrier_stage")),
        .nCombineKey = row.Int("combine_key")};
}

}  // namespace

std::vector<AICreateRecordPtr> ReadAIControlRows(int mapIndex, int controlSet) {
    std::vector<AICreateRecordPtr> rows;
    const MapBute* const map = GetMapBute(mapIndex);
    const HostTable* const table = g_pServer->GetHostTable(kAIControlTable);
    // Callers can't tell these cases from a map without matching rows: all give an empty list.
    if (!map || map->MapRuleType != kMapRuleMonsters || !table) return rows;
    for (int i = 0; i < table->GetRowCount(); ++i) {
        const HostRow row = table->GetRowAt(i);
        // A row of another map costs one column read.
        if (row.Int("map") == mapIndex && row.Int("control_set") == controlSet)
            rows.push_back(std::make_shared<AICreateRecord>(ReadRow(row)));
    }
    return rows;
}
