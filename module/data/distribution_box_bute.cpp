/*
 * Keeps the kinds of supply boxes, with the box type itself as the index into the table. The slot
 * comes from "BoxType" in the file or from column 0 of a row. Loading is that of DataTable, except
 * for the count of rows from the hosting server.
 */
#include "data/distribution_box_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"

namespace {

class DistributionBoxTable : public DataTable<DistributionBoxBute> {
public:
    DistributionBoxTable()
        : DataTable({.name = "CDistributionBoxButeMgr",
                     .file = "rez\\butes\\bf037.LTC",
                     .key = "DistributionBox",
                     .failure = "DISTRIBUTIONBOX_BUTE_FILE Loading Failed",
                     .hostTable = kSupplyBoxTable,
                     .slots = kMaxDistributionBoxes,
                     .slotKey = "BoxType",
                     .slotColumn = 0}) {}

    /// Also rows without a place count as kinds.
    bool FillFromHost(const HostTable& table) override {
        DataTable::FillFromHost(table);
        // The frame has counted only rows that found a slot. With 5 rows and one of them outside,
        // this raises the count from 4 to 5, though never above the number of slots.
        SetCount(static_cast<std::size_t>(table.GetRowCount()));
        return true;
    }

    void Read(RecordReader& from, DistributionBoxBute& box) override {
        from.Read(box.BoxType, "BoxType", 0);
        from.Read(box.BonusType, "BonusType", 1);
        from.Read(box.NumberOfDistribution, "NumberOfDistribution", 2);
        from.Read(box.WeaponType, "WeaponType", 3);
    }
} g_Boxes;

}  // namespace

bool LoadDistributionBoxTable() { return g_Boxes.Load(); }
void ClearDistributionBoxTable() { g_Boxes.Clear(); }
int GetDistributionBoxCount() { return g_Boxes.GetCount(); }
// Null for a type that is negative or not below the count.
const DistributionBoxBute* GetDistributionBoxBute(int boxType) { return g_Boxes.Get(boxType); }
