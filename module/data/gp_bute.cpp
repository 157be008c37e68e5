/*
 * Fills one GPBute with the game points of each mode, from a file or from the host's table.
 * FillCommon and FillHostOnly list the modes and hand each mode's struct to a callback, which
 * looks up the section or row by name. The type of the struct then picks the ReadAmounts that
 * knows its fields. The file serves only the modes in FillCommon, the host serves both lists.
 */
#include "data/gp_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"
#include "data/table_file.h"
#include "shell/globals.h"

namespace {

// Each amount has a name for the file and a column for the host row. A column means the same in
// all these overloads: 5 is KillEnemy and 8 is Killed, which is why the shorter structs leave
// gaps.
void ReadAmounts(RecordReader& from, GPTeamMatch& gp) {
    from.Read(gp.LevelPlay, "LevelPlay", 1);
    from.Read(gp.LevelWin, "LevelWin", 2);
    from.Read(gp.RoundWin, "RoundWin", 3);
    from.Read(gp.RoundPlay, "RoundPlay", 4);
    from.Read(gp.KillEnemy, "KillEnemy", 5);
    from.Read(gp.LevelLose, "LevelLose", 6);
    from.Read(gp.RoundLose, "RoundLose", 7);
    from.Read(gp.Killed, "Killed", 8);
}

void ReadAmounts(RecordReader& from, GPTeamDeathMatch& gp) {
    from.Read(gp.LevelPlay, "LevelPlay", 1);
    from.Read(gp.LevelWin, "LevelWin", 2);
    from.Read(gp.KillEnemy, "KillEnemy", 5);
    from.Read(gp.LevelLose, "LevelLose", 6);
    from.Read(gp.Killed, "Killed", 8);
}

// Also used for the nano modes, Zeda4Match, KingsMode and WeaponMaster, which have the same three
// amounts.
void ReadAmounts(RecordReader& from, GPDeathMatch& gp) {
    from.Read(gp.LevelPlay, "LevelPlay", 1);
    from.Read(gp.KillEnemy, "KillEnemy", 5);
    from.Read(gp.Killed, "Killed", 8);
}

// From column 10 on, the even columns belong to GR and the odd ones to BL: KillEnemy is 18 for GR
// and 19 for BL.
void ReadAmounts(RecordReader& from, GPGhostMatch& gp) {
    from.Read(gp.AcquireGPBLRate, "AcquireGPBLRate", 9);
    from.Read(gp.LevelPlayGR, "LevelPlayGR", 10);
    from.Read(gp.LevelPlayBL, "LevelPlayBL", 11);
    from.Read(gp.GR.LevelWin, "LevelWinGR", 12);
    from.Read(gp.BL.LevelWin, "LevelWinBL", 13);
    from.Read(gp.GR.RoundWin, "RoundWinGR", 14);
    from.Read(gp.BL.RoundWin, "RoundWinBL", 15);
    from.Read(gp.GR.RoundPlay, "RoundPlayGR", 16);
    from.Read(gp.BL.RoundPlay, "RoundPlayBL", 17);
    from.Read(gp.GR.KillEnemy, "KillEnemyGR", 18);
    from.Read(gp.BL.KillEnemy, "KillEnemyBL", 19);
    from.Read(gp.GR.LevelLose, "LevelLoseGR", 20);
    from.Read(gp.BL.LevelLose, "LevelLoseBL", 21);
    from.Read(gp.GR.RoundLose, "RoundLoseGR", 22);
    from.Read(gp.BL.RoundLose, "RoundLoseBL", 23);
    from.Read(gp.GR.Killed, "KilledGR", 24);
    from.Read(gp.BL.Killed, "KilledBL", 25);
}

void ReadAmounts(RecordReader& from, GPAIMatch& gp) {
    from.Read(gp.LevelPlay, "LevelPlay", 1);
    // Of this mode the file gives LevelPlay alone. The other three amounts are read by column and
    // need a host row.
    if (!from.Row()) return;
    from.Read(gp.HostValue35, "", 26);
    from.Read(gp.HostValue36, "", 27);
    from.Read(gp.Killed, "", 8);
}

// Needs no test for a row, because this mode stands only in FillHostOnly. Listed in FillCommon, it
// would need one before column 27.
void ReadAmounts(RecordReader& from, GPEscapeTeamMatch& gp) {
    from.Read(gp.LevelPlay, "LevelPlay", 1);
    from.Read(gp.KillEnemy, "KillEnemy", 5);
    from.Read(gp.Killed, "Killed", 8);
    from.Read(gp.HostValue36, "", 27);
}

/// Those that both sources have. An option of the hosting server may have to be on for its row to count.
template <class Fill>
void FillCommon(GPBute& gp, Fill fill) {
    // The callback must be generic, since the structs differ in type. The last argument names the
    // option that a host row depends on, and null means that the row counts in any case.
    fill(gp.TeamMatch, "GPInfoTeamMatch", nullptr);
    fill(gp.TeamDeathMatch, "GPInfoTeamDeathMatch", nullptr);
    fill(gp.DeathMatch, "GPInfoDeathMatch", nullptr);
    fill(gp.GhostMatch, "GPInfoGhostMatch", nullptr);
    fill(gp.NanoMatch, "GPInfoNanoMatch", nullptr);
    fill(gp.AIMatch, "GPInfoAIMatch", "USE_AI_MODE");
    fill(gp.Nano3Match, "GPInfoNano3Match", "USE_NANO3_MODE");
}

// Modes without a section in the file. When the file is the source, nothing is read for them.
template <class Fill>
void FillHostOnly(GPBute& gp, Fill fill) {
    fill(gp.Zeda4Match, "GPInfoZeda4Match", "USE_ZEDA4_MODE");
    fill(gp.Nano5Match, "GPInfoNano5Match", nullptr);
    fill(gp.LightTeamMatch, "GPInfoLightTeamMatch", "USE_LIGHT_TEAMMATCH");
    fill(gp.CaptainMatch, "GPInfoCaptainMatch", nullptr);
    fill(gp.KingsMode, "GPInfoKingsMode", nullptr);
    fill(gp.EscapeTeamMatch, "GPInfoEscapeTeamMatch", nullptr);
    fill(gp.WeaponMaster, "GPInfoWeaponMaster", nullptr);
}

// Holds a single GPBute in slot 0, which both ways of filling allocate before they take a
// reference to it.
class GPTable : public DataTable<GPBute> {
public:
    GPTable()
        : DataTable({.name = "CGPButeMgr",
                     .file = "rez\\butes\\bf017.ltc",
                     .key = nullptr,
                     .failure = "GP_BUTE_FILE Loading Failed",
                     .hostTable = kGamePointTable,
                     .slots = 1,
                     .count = TableCount::Slots,
                     .hostMay = false}) {}

    void Read(RecordReader&, GPBute&) override {}  // section by section instead

    void FillFromFile(const CLTADocument& file, TableReport&) override {
        Allocate(1);
        // The option is ignored here: the file's amounts count whatever the host has switched on.
        FillCommon(At(0), [&](auto& amounts, const char* name, const char*) {
            m_nRead += ReadSection(file, m_Info.file, name, [&](RecordReader& from) { ReadAmounts(from, amounts); });
        });
    }

    bool FillFromHost(const HostTable& table) override {
        Allocate(1);
        const auto fill = [&](auto& amounts, const char* name, const char* option) {
            // With USE_AI_MODE off, for example, the row GPInfoAIMatch isn't even looked up, and
            // AIMatch stays as Allocate left it.
            if (option && !IsHostOptionOn(option)) return;
            RecordReader from(table.FindRowByName(name));
            ReadAmounts(from, amounts);
        };
        FillCommon(At(0), fill);
        FillHostOnly(At(0), fill);
        return true;
    }

    // The amounts stand in the GPBute by now, so the host's rows are no longer needed. After
    // loading from the file there is nothing to give back.
    void AfterLoading(TableSource source) override {
        if (source == TableSource::Host) g_pServer->ReleaseHostTable(m_Info.hostTable);  // nobody else reads it
    }
} g_GP;

}  // namespace

bool LoadGPButeTable() { return g_GP.Load(); }
void ClearGPButeTable() { g_GP.Clear(); }
const GPBute* GetGPBute() { return g_GP.Get(0); }
