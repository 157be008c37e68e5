/*
 * Loads the amounts of game money into a single record, which GetTPBute hands out from slot 0. The
 * file and the host table hold the same fields, but they store the amounts for lost rounds
 * differently, so Read takes that one field in two ways.
 */
#include "data/tp_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"

namespace {

/// Host tables have the amounts in one text, with blanks between them.
void TakeLoseTP(std::string text, TPBute& tp) {
    // "500 600 700" becomes "500,600,700". Repeated blanks do no harm, because ParseIntList drops
    // the empty pieces.
    std::ranges::replace(text, ' ', ',');
    const std::vector<std::int32_t> amounts = ParseIntList(text);
    // Amounts beyond the fifth are ignored, and with fewer the remaining places keep their values.
    std::copy_n(amounts.begin(), std::min(amounts.size(), tp.LoseTP.size()), tp.LoseTP.begin());
}

class TPTable : public DataTable<TPBute> {
public:
    TPTable()
        : DataTable({.name = "CTPButeMgr",
                     .file = "rez\\butes\\bf030.LTC",
                     .key = "TPInfo",
                     .failure = "TP_BUTE_FILE Loading Failed",
                     .hostTable = kMoneyTable,
                     .slots = 1,
                     .count = TableCount::Slots}) {}

    void Read(RecordReader& from, TPBute& tp) override {
        from.Read(tp.GameStartTP, "GameStartTP", 0);
        from.Read(tp.MaxTP, "MaxTP", 1);
        from.Read(tp.MinTP, "MinTP", 2);
        from.Read(tp.WinTP, "WinTP", 3);
        // In a row all five amounts share column 4, so the next field is in column 5.
        if (from.Row())
            TakeLoseTP(from.Row().Text(4), tp);
        else
            from.Read(tp.LoseTP, "LoseTP", kNoColumn, {.exactly = 5});
        from.Read(tp.C4TP, "C4TP", 5);
        from.Read(tp.C4WinTP, "C4WinTP", 6);
        from.Read(tp.KillTP, "KillTP", 7);
        from.Read(tp.TeamKillTP, "TeamKillTP", 8);
    }
} g_TP;

}  // namespace

bool LoadTPButeTable() { return g_TP.Load(); }
void ClearTPButeTable() { g_TP.Clear(); }
const TPBute* GetTPBute() { return g_TP.Get(0); }
