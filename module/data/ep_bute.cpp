/*
 * Fills one flat array of 426 numbers with experience amounts, either from a file or from two
 * tables of the hosting server. kSections ties each run of words to a list of amounts, to the game
 * types whose host rows hold it and, where the file has it, to a key. ReadAmounts walks such a
 * list for both sources, so the order of names in a list is the layout of the words. Kill bonuses
 * and penalties are read by index instead, into two sections of their own. Callers get a pointer
 * to a section's first word and count from there.
 */
#include "data/ep_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"
#include "data/table_file.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <initializer_list>

namespace {

// FindKillAmount never hands out index 0, so each of the two kill sections spans 55 words: 97 + 55
// = 152, and 152 + 55 = 207, where GhostMatch begins.
constexpr int kKillIndexes = 54;

// clang-format off

/// The columns of the host table. The file has fields with the same names, but for those that begin with "Host".
constexpr std::string_view kColumns[] = {
    "GameType", "LevelPlay", "LevelWin", "RoundWin", "RoundPlay", "RoundAlive", "KillEnemy", "KillEnemyCont2",
    "KillEnemyCont3", "KillEnemyCont4", "KillEnemyCont5", "KillEnemyCont6", "KillEnemyCont7", "KillEnemyCont8",
    "KillEnemyContOver4", "DoubleKill", "TripleKill", "MultiKill", "HeadShot", "HeadShotCont2", "HeadShotCont3",
    "HeadShotCont4", "HeadShotCont5", "HeadShotCont6", "HeadShotCont7", "HeadShotCont8", "HeadShotContOver4",
    "OneShot2Kill", "OneShot3Kill", "OneShotOver4Kill", "KnifeKill", "GrenadeKill", "C4PickUp", "C4Plant", "C4Blow",
    "C4Defuse", "MVP", "1stPlace", "2ndPlace", "3rdPlace", "LevelLose", "RoundLose", "Lose", "Killed", "KilledCont2",
    "KilledCont3", "KilledContOver4", "HeadShotKilled", "HeadShotKilledCont2", "HeadShotKilledCont3",
    "HeadShotKilledContOver4", "KillMyself", "TeamKill", "AbnormalTermination", "Host55", "KillNpc", "Host57", "Host58",
    "Host59", "Host60", "Host61", "Host62",
};

// clang-format on

struct Amount {
    // Not explicit, so that the plain strings in the lists below turn into amounts. The search for
    // the column is done while compiling.
    consteval Amount(const char* name) : name(name), column(FindColumn(name)) {}

    const char* name;
    int column;
    // False for an amount that is taken from host rows only. Its word is still counted when the
    // file is read.
    bool inFile = true;

private:
    /// An unknown name doesn't compile.
    static consteval int FindColumn(std::string_view name) {
        // Columns count from zero: "LevelPlay" gives 1 and "Host55" gives 54. For a name that
        // isn't in the list the loop would run past the array, which a constant expression may not
        // do, so the build stops.
        int column = 0;
        while (kColumns[column] != name) ++column;
        return column;
    }
};

// Marks an amount per list, not per column: "Killed" is host-only in kAI but is read from the file
// in kNano.
consteval Amount HostOnly(const char* name) {
    Amount amount = name;
    amount.inFile = false;
    return amount;
}

// The amounts of each section, in the order of their words.
// clang-format off

constexpr Amount kRounds[] = {
    "LevelWin", "RoundWin", "RoundPlay", "RoundAlive", "KillEnemy", "KillEnemyCont2", "KillEnemyCont3",
    "KillEnemyCont4", "KillEnemyCont5", "KillEnemyCont6", "KillEnemyCont7", "KillEnemyCont8", "DoubleKill",
    "TripleKill", "MultiKill", "HeadShot", "HeadShotCont2", "HeadShotCont3", "HeadShotCont4", "HeadShotCont5",
    "HeadShotCont6", "HeadShotCont7", "HeadShotCont8", "OneShot2Kill", "OneShot3Kill", "OneShotOver4Kill", "KnifeKill",
    "GrenadeKill", "C4PickUp", "C4Plant", "C4Blow", "C4Defuse", "MVP", "1stPlace", "LevelLose", "RoundLose", "Killed",
    "HeadShotKilled", "KillMyself", "TeamKill", "AbnormalTermination",
};
// The length of a list must fit the numbers in EPSection: these 24 words start at 41 and end just
// before DeathMatch at 65. One name more would write into the next section, and a name moved
// changes the meaning of the words.
constexpr Amount kTeamDeathMatch[] = {
    "LevelPlay", "LevelWin", "KillEnemy", "DoubleKill", "TripleKill", "MultiKill", "HeadShot", "HeadShotCont2",
    "HeadShotCont3", "HeadShotContOver4", "OneShot2Kill", "OneShot3Kill", "OneShotOver4Kill", "KnifeKill",
    "GrenadeKill", "MVP", "1stPlace", "2ndPlace", "LevelLose", "Killed", "HeadShotKilled", "KillMyself", "TeamKill",
    "AbnormalTermination",
};
// 32 words, laid out the same way for DeathMatch and for the first part of WeaponMaster.
constexpr Amount kDeathMatch[] = {
    "LevelPlay", "1stPlace", "2ndPlace", "3rdPlace", "KillEnemy", "KillEnemyCont2", "KillEnemyCont3",
    "KillEnemyContOver4", "DoubleKill", "TripleKill", "MultiKill", "HeadShot", "HeadShotCont2", "HeadShotCont3",
    "HeadShotContOver4", "OneShot2Kill", "OneShot3Kill", "OneShotOver4Kill", "KnifeKill", "GrenadeKill", "MVP", "Lose",
    "Killed", "KilledCont2", "KilledCont3", "KilledContOver4", "HeadShotKilled", "HeadShotKilledCont2",
    "HeadShotKilledCont3", "HeadShotKilledContOver4", "KillMyself", "AbnormalTermination",
};
constexpr Amount kNano[] = {"RoundPlay", "KillEnemy", "Killed"};
// Starts at word 251, so "KillNpc" lands in 253 and "LevelWin" in 258. From the file only 251, 253
// and 258 are read.
constexpr Amount kAI[] = {
    "LevelPlay", HostOnly("Host55"), "KillNpc", HostOnly("Killed"), HostOnly("KillMyself"), HostOnly("TeamKill"),
    HostOnly("Host57"), "LevelWin",
};
constexpr Amount kKings[] = {"LevelPlay", "1stPlace", "2ndPlace", "MVP", "Host58"};
constexpr Amount kTagging[] = {
    "RoundPlay", "RoundWin", "RoundAlive", "LevelWin", "Host59", "Host60", "KillEnemy", "DoubleKill", "TripleKill",
    "MultiKill", "HeadShot", "KnifeKill", "GrenadeKill", "C4Plant", "C4PickUp", "RoundLose", "LevelLose", "Killed",
    "KillMyself", "TeamKill", "MVP", "1stPlace",
};
constexpr Amount kEscape[] = {
    "LevelWin", "RoundWin", "RoundPlay", "KillEnemy", "DoubleKill", "TripleKill", "MultiKill", "HeadShot",
    "GrenadeKill", "MVP", "1stPlace", "LevelLose", "RoundLose", "Killed", "KillMyself", "TeamKill", "KillNpc",
};
// Comes right behind the 41 words of kRounds: 306 + 41 = 347, the last word before Kings at 348.
constexpr Amount kCaptainExtra[] = {"Host58"};
// Comes behind the 32 words of kDeathMatch: 392 + 32 = 424, so these two are the last of the 426
// words.
constexpr Amount kWeaponMasterExtra[] = {"Host61", "Host62"};

// clang-format on

constexpr std::size_t WordOf(EPSection section) { return static_cast<std::size_t>(section); }

// One run of words and where its amounts come from. A section that needs more than a shared list
// gets a second entry, whose word is moved on by the length of the first list.
struct Section {
    std::size_t word;
    std::span<const Amount> amounts;
    std::initializer_list<int> gameTypes;  ///< whose host rows hold it
    const char* key = nullptr;             ///< in the file
};

// Several entries may match one host row: a row for kGameTypeCaptainMatch fills words 306 to 346
// through kRounds and word 347 through kCaptainExtra. Entries without a key get nothing from the
// file.
constexpr Section kSections[] = {
    {WordOf(EPSection::TeamMatch), kRounds, {kGameTypeTeamMatch}, "EPInfoTeamMatch"},
    {WordOf(EPSection::TeamDeathMatch), kTeamDeathMatch, {kGameTypeTeamDeathMatch}, "EPInfoTeamDeathMatch"},
    {WordOf(EPSection::DeathMatch), kDeathMatch, {kGameTypeDeathMatch}, "EPInfoDeathMatch"},
    {WordOf(EPSection::GhostMatch),
     kRounds,
     {kGameTypeGhostMatch, kGameTypeGhostElimination, kGameTypeGhostInjection},
     "EPInfoGhostMatch"},
    {WordOf(EPSection::NanoMatch), kNano, {kGameTypeNano}, "EPInfoNanoMatch"},
    {WordOf(EPSection::Nano3Match), kNano, {kGameTypeNano3}, "EPInfoNano3Match"},
    {WordOf(EPSection::AIMatch), kAI, {kGameTypeAI, kGameTypeAI2, kGameTypeAI3}, "sEPInfoAIMatch"},
    {WordOf(EPSection::Zeda4Expansion), kNano, {kGameTypeZeda4Expansion}},
    {WordOf(EPSection::LightTeamMatch), kRounds, {kGameTypeLightTeamMatch}},
    {WordOf(EPSection::CaptainMatch), kRounds, {kGameTypeCaptainMatch}},
    {WordOf(EPSection::CaptainMatch) + std::size(kRounds), kCaptainExtra, {kGameTypeCaptainMatch}},
    {WordOf(EPSection::Kings), kKings, {kGameTypeKings}},
    {WordOf(EPSection::Tagging), kTagging, {kGameTypeTagging}},
    {WordOf(EPSection::EscapeTeamMatch), kEscape, {kGameTypeEscapeTeamMatch}},
    {WordOf(EPSection::WeaponMaster), kDeathMatch, {kGameTypeWeaponMaster}},
    {WordOf(EPSection::WeaponMaster) + std::size(kDeathMatch), kWeaponMasterExtra, {kGameTypeWeaponMaster}},
};

// Puts the amounts of one section into consecutive words. It serves both sources: the reader gets
// the field's name for the file as well as the column for a host row.
void ReadAmounts(RecordReader& from, const Section& section, EPBute& ep) {
    std::size_t word = section.word;
    for (const Amount& amount : section.amounts) {
        // Only a reader of a host row has a row, so host-only amounts are passed over in the file.
        if (from.Row() || amount.inFile) from.Read(ep.m_anWords[word], amount.name, amount.column);
        // Moves on for a skipped amount too; otherwise all later ones of the list would land one
        // word too early.
        ++word;
    }
}

/// Null for an index that the table has no place for.
std::int32_t* FindKillAmount(EPBute& ep, EPSection section, int index) {
    // For KillBonus, index 1 is word 98 and index 54 is word 151. Index 55 would already be word
    // 152, which belongs to KilledPenalty.
    const bool isKnown = index >= 1 && index <= kKillIndexes;
    return isKnown ? &ep.m_anWords[WordOf(section) + static_cast<std::size_t>(index)] : nullptr;
}

/// Each list holds an index and its amount.
void ReadKillAmounts(RecordReader& from, const char* key, EPSection section, EPBute& ep) {
    for (const CLTAElement* list : from.FindAll(key)) {
        // Zero is no valid index, so a list that leaves it at zero is reported below.
        std::int32_t index = 0;
        from.ReadValue(index, *list, 1);
        // A list with too few or too many values gets no place, whatever its index, and is
        // reported like one whose index is out of range.
        std::int32_t* const amount = list->ValueCount() == 2 ? FindKillAmount(ep, section, index) : nullptr;
        if (amount)
            from.ReadValue(*amount, *list, 2);
        else
            from.Complain(*list, list->Elements().back());
    }
}

// Holds a single EPBute in slot 0. Both ways of filling it allocate that slot first and then write
// into it.
class EPTable : public DataTable<EPBute> {
public:
    EPTable()
        : DataTable({.name = "CEPButeMgr",
                     .file = "rez\\butes\\bf016.ltc",
                     .key = nullptr,
                     .failure = "EP_BUTE_FILE Loading Failed",
                     .hostTable = kExperienceTable,
                     .slots = 1,
                     .count = TableCount::Slots}) {}

    void Read(RecordReader&, EPBute&) override {}  // section by section instead

    void FillFromFile(const CLTADocument& file, TableReport&) override {
        Allocate(1);
        EPBute& ep = At(0);
        for (const Section& section : kSections) {
            // The modes from Zeda4Expansion on have no section in the file, so their words are
            // filled by the host only.
            if (!section.key) continue;
            m_nRead += ReadSection(file, m_Info.file, section.key,
                                   [&](RecordReader& from) { ReadAmounts(from, section, ep); });
        }
        m_nRead += ReadSection(file, m_Info.file, "EPInfoBonus", [&](RecordReader& from) {
            ReadKillAmounts(from, "KillBonus", EPSection::KillBonus, ep);
            ReadKillAmounts(from, "KilledPenalty", EPSection::KilledPenalty, ep);
        });
    }

    bool FillFromHost(const HostTable& table) override {
        // Looked up before anything is allocated, so that a missing second table leaves this one
        // untouched.
        const HostTable* const kills = FindHostTable(kKillExperienceTable);
        if (!kills) return false;
        Allocate(1);
        EPBute& ep = At(0);
        for (int i = 0; i < table.GetRowCount(); ++i) {
            RecordReader from(table.GetRowAt(i));
            for (const Section& section : kSections) {
                // Column 0 is the game type. A row whose type no section lists is ignored. The
                // three ghost types share one section, so a later row of them is read into the
                // same words 207 to 247.
                if (std::ranges::count(section.gameTypes, from.Row().Int(0))) ReadAmounts(from, section, ep);
            }
        }
        for (int i = 0; i < kills->GetRowCount(); ++i) {
            const HostRow row = kills->GetRowAt(i);
            // Column 0 is the index, column 1 the bonus and column 2 the penalty.
            std::int32_t* const bonus = FindKillAmount(ep, EPSection::KillBonus, row.Int(0));
            // Rows with an index outside 1 to 54 are skipped without a complaint. The check holds
            // for the penalty as well, since both sections take the same indexes, so the second
            // pointer below can't be null.
            if (!bonus) continue;
            *bonus = row.Int(1);
            *FindKillAmount(ep, EPSection::KilledPenalty, row.Int(0)) = row.Int(2);
        }
        return true;
    }
} g_EP;

}  // namespace

bool LoadEPButeTable() { return g_EP.Load(); }
void ClearEPButeTable() { g_EP.Clear(); }
const EPBute* GetEPBute() { return g_EP.Get(0); }

// Points into the whole array and carries no length: for TeamMatch, element 41 is already the
// first word of TeamDeathMatch. For the kill sections the index is used as it is, from 1 to 54.
const std::int32_t* GetEPSection(EPSection section) {
    const EPBute* const ep = GetEPBute();
    return ep ? &ep->m_anWords[WordOf(section)] : nullptr;
}
