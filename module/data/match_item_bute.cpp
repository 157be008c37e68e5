/*
 * Loads the match items and sorts them into ten weighted groups. While a record is read, a pointer
 * to it goes into each group as often as its weight there says, so an evenly random pick from a
 * group follows the weights. The groups point into the records of the table and have to be emptied
 * together with them.
 */
#include "data/match_item_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"

namespace {

constexpr int kGroups = 10;
constexpr int kHighestWeight = 10000;

class MatchItemTable : public DataTable<MatchItemBute> {
public:
    MatchItemTable()
        : DataTable({.file = "rez\\butes\\bf027.LTC",
                     .key = "MatchItemInfo",
                     .failure = "MATCH_ITEM_INFO_BUTE_FILE Loading Failed",
                     .hostTable = kMatchItemTable,
                     .slots = kMatchItems,
                     .count = TableCount::Slots}) {}

    void Read(RecordReader& from, MatchItemBute& item) override {
        from.Read(item.MatchItemName, "MatchItemName", 0);
        from.Read(item.UsedType, "UsedType", 1);
        from.Read(item.MaxUsedTime, "MaxUsedTime", 2);
        from.Read(item.ItemValue, "ItemValue", 3);
        std::array<std::int32_t, kGroups> weights{};
        from.Read(weights, "ItemTypeGroup", 4, {.needs = kGroups, .oneCell = true});
        for (std::size_t group = 0; group < weights.size(); ++group) {
            // A weight of 3 adds three pointers, one of 0 or below adds none, and 20000 is cut to
            // 10000.
            const int weight = std::clamp(weights[group], 0, kHighestWeight);
            m_Groups[group].insert(m_Groups[group].end(), static_cast<std::size_t>(weight), &item);
        }
    }

    void BeforeSharing() override {
        // Slots that no record has filled get their number too.
        for (std::size_t i = 0; i < kMatchItems; ++i) At(i).Number = static_cast<std::uint32_t>(i);
    }

    void Clear() {
        // The groups go first, so that they never point to records the base class has dropped.
        m_Groups = {};
        DataTable::Clear();
    }

    const MatchItemGroup* GetGroup(int group) const {
        return group >= 0 && group < kGroups ? &m_Groups[static_cast<std::size_t>(group)] : nullptr;
    }

private:
    std::array<MatchItemGroup, kGroups> m_Groups;
} g_Items;

}  // namespace

bool LoadMatchItemButeTable() {
    // Read only appends to the groups, so without this a second load would add to the old entries.
    g_Items.Clear();
    return g_Items.Load();
}
void ClearMatchItemButeTable() { g_Items.Clear(); }
const MatchItemBute* GetMatchItemBute(int number) { return g_Items.Get(number); }
const MatchItemGroup* GetMatchItemGroup(int group) { return g_Items.GetGroup(group); }
