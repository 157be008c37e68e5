/*
 * Fills a record of missions for each rank from a table file and finds it again by rank number.
 * The constructor describes the table to the base class, Read takes the fields of one record, and
 * the free functions pass their calls on to the one table object.
 */
#include "data/mission_bute.h"

#include "data/data_table.h"

namespace {

class MissionTable : public DataTable<MissionBute> {
public:
    MissionTable()
        : DataTable({.name = "CMissionButeMgr",
                     .file = "rez\\butes\\bf015.ltc",
                     .key = "Mission",
                     .failure = "MISSION_BUTE_FILE Loading Failed",
                     .slots = kMaxRankTypes,
                     .slotKey = "RankType",
                     .count = TableCount::Highest}) {}

    // The cast wraps into 0 to 255, the numbers GetMissionBute can ask for: 256 becomes 0, and -1
    // becomes 255, beyond the 55 slots.
    std::int64_t SlotOf(std::int32_t number) const override { return static_cast<std::uint8_t>(number); }

    void Read(RecordReader& from, MissionBute& mission) override {
        from.Read(mission.Use1, "Use1");
        from.Read(mission.Use2, "Use2");
        from.Read(mission.MissionType1, "MissionType1");
        from.Read(mission.MissionType2, "MissionType2");
        from.Read(mission.GoalNum1, "GoalNum1");
        from.Read(mission.GoalNum2, "GoalNum2");
    }
} g_Missions;

}  // namespace

bool LoadMissionButeTable() { return g_Missions.Load(); }
void ClearMissionButeTable() { g_Missions.Clear(); }
const MissionBute* GetMissionBute(std::uint8_t rankType) { return g_Missions.Get(rankType); }
