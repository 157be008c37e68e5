/*
 * Fills a table from the first source that has it: shared memory, then the hosting server, then
 * the file. Both ways of reading go through Allocate, Place for each record and FinishCount, and
 * then BeforeSharing, Share and AfterLoading in that order. Sharing may move the records from own
 * memory into shared memory, so only AfterLoading may rely on their addresses. In the shared block
 * a mark or a count is stored after the records, and other servers look at it before they use
 * them.
 */
#include "data/data_table.h"

#include "data/file_mapping.h"
#include "data/host_tables.h"
#include "data/table_file.h"
#include "shell/globals.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <set>

namespace {

std::vector<DataTableBase*>& AllTables() {
    // Made at the first call, as tables are globals of several files and register in no fixed
    // order. It is complete before the first table is, so it also outlives them all and their
    // destructors can still use it.
    static std::vector<DataTableBase*> tables;
    return tables;
}

/// Behind the records of a table that has no number beside them: 1 when all are there. Memory of that very size has
/// none.
std::atomic_ref<std::int32_t> MarkBehind(std::span<std::byte> block, std::size_t bytes) {
    // The block must have room for the mark behind those bytes, which FindBlock checks before it
    // calls this.
    return std::atomic_ref(*reinterpret_cast<std::int32_t*>(block.data() + bytes));
}
constexpr std::size_t kMarkSize = sizeof(std::int32_t);

// The count for "CBotNameButeMgr" stands in "CBotNameButeMgr.info".
std::string CountBlockName(const std::string& table) { return table + ".info"; }

}  // namespace

DataTableBase::DataTableBase(TableInfo info, std::size_t recordSize)
    : m_Info(std::move(info)), m_nRecordSize(recordSize) {
    AllTables().push_back(this);
}

DataTableBase::~DataTableBase() { std::erase(AllTables(), this); }

const DataTableBase* DataTableBase::Find(std::string_view name) {
    const auto table = std::ranges::find_if(
        AllTables(), [=](const DataTableBase* table) { return table->m_Info.name == name && table->m_pRecords; });
    return table == AllTables().end() ? nullptr : *table;
}

bool DataTableBase::Load() {
    Clear();
    if (Attach()) return true;
    if (m_Info.hostTable >= 0) {
        // With this option the hosting server is the only source left: if it fails, so does the
        // load, and the file isn't tried. With the other option below, a failure goes on to the
        // file.
        if (IsHostOptionOn("USE_TABLEDATA")) return LoadFromHost();
        if (m_Info.hostMay && IsHostOptionOn("USE_BUTETABLEDATA") && LoadFromHost()) return true;
    }
    return LoadFromFile();
}

void DataTableBase::Clear() {
    m_pOwn.reset();
    m_pRecords = nullptr;
    m_nSlots = m_nCount = m_nRead = 0;
    m_Used.clear();
}

bool DataTableBase::LoadFromHost() {
    const HostTable* const table = FindHostTable(m_Info.hostTable);
    // Leaves before anything is cleared or allocated.
    if (!table) return false;
    Clear();
    if (!FillFromHost(*table)) return false;
    BeforeSharing();
    Share();
    AfterLoading(TableSource::Host);
    return true;
}

const HostTable* DataTableBase::FindHostTable(int number) {
    const HostTable* const table = g_pServer->GetHostTable(number);
    if (!table && IsHostOptionOn("USE_TABLEDATA"))
        g_pServer->Print(PrintLevel::Error, "Host table " + std::to_string(number) + " is missing or empty");
    return table;
}

bool DataTableBase::LoadFromFile() {
    Clear();
    TableReport report(m_Info.file);
    const TableFile file = ReadTableFile(m_Info.file, m_Info.failure, report);
    // Only a missing file makes this fail. One that is unsound or has no records still loads, but
    // isn't shared.
    if (!file.exists) return false;
    FillFromFile(file.text, report);
    BeforeSharing();
    if (file.isSound && m_nRead > 0) Share();  // or a bad read here would disarm every server of the machine
    AfterLoading(TableSource::File);
    return true;
}

// Records.

void DataTableBase::FillFromFile(const CLTADocument& file, TableReport& report) {
    const std::vector<const CLTAElement*> records = FindLTALists(file.Root(), m_Info.key);
    Allocate(m_Info.slots > 0 ? m_Info.slots : records.size());
    std::vector<std::int64_t> slots;
    std::set<std::int64_t> taken;
    for (std::size_t i = 0; i < records.size(); ++i) {
        RecordReader from(*records[i], report);
        // Without a slot key the position in the file is the slot.
        slots.push_back(m_Info.slotKey ? ReadSlot(from) : static_cast<std::int64_t>(i));
        if (!Place(from, slots.back())) {
            report.Complain(records[i]->Line(), "there is no place for this \"" + std::string(m_Info.key) + "\"");
        } else if (!taken.insert(slots.back()).second) {
            report.Complain(records[i]->Line(),
                            "another \"" + std::string(m_Info.key) + "\" has the same \"" + m_Info.slotKey + "\"");
        }
    }
    if (records.empty()) report.Complain(1, "there is no \"" + std::string(m_Info.key) + "\" in it");
    for (const CLTAElement* record : records) report.FindStrayFields(*record);
    FinishCount();
    for (std::size_t i = 0; i < records.size(); ++i) {
        // Slots outside the table were reported above. This is for the others: slots 0, 1 and 5 of
        // 10 make a count of 3, so the record in slot 5 is there but Get never reaches it.
        if (slots[i] < GetCount() || slots[i] >= static_cast<std::int64_t>(m_nSlots)) continue;
        report.Complain(records[i]->Line(), "this \"" + std::string(m_Info.key) + "\" can't be found, as the numbers " +
                                                "before it have gaps");
    }
}

bool DataTableBase::FillFromHost(const HostTable& table) {
    const int rows = table.GetRowCount();
    Allocate(m_Info.slots > 0 ? m_Info.slots : static_cast<std::size_t>(rows));
    const bool inOrder = m_Info.slotColumn.position < 0 && m_Info.slotColumn.name.empty();
    for (int i = 0; i < rows; ++i) {
        RecordReader from(table.GetRowAt(i));
        // A row whose slot doesn't exist is skipped without a word and isn't counted.
        Place(from, inOrder ? i : SlotOf(from.Row().Int(m_Info.slotColumn)));
    }
    FinishCount();
    return true;
}

/// -1 without the key.
std::int64_t DataTableBase::ReadSlot(RecordReader& from) const {
    const CLTAElement* const key = from.Find(m_Info.slotKey);
    // Place refuses -1, so the record is reported as having no place.
    if (!key || !key->Value(1)) return -1;
    std::int32_t number = 0;
    from.ReadValue(number, *key, 1);
    return SlotOf(number);
}

/// False when there is no such slot.
bool DataTableBase::Place(RecordReader& from, std::int64_t slot) {
    if (slot < 0 || slot >= static_cast<std::int64_t>(m_nSlots)) return false;
    const std::size_t index = static_cast<std::size_t>(slot);
    // Counts empty places and repeated slots, too. FinishCount makes the table's count from it.
    ++m_nRead;
    if (IsEmptyPlace(from)) {
        // An earlier record must be wiped, since StartRecords skips zero pieces and its bytes
        // would show through.
        if (m_Used[index]) std::fill_n(RecordAt(index), m_nRecordSize, std::byte{0});
        m_Used[index] = false;  // a record that comes here later begins with its start values
        return true;
    }
    // A slot in use has its start values already, either from an earlier record or from Allocate
    // when all slots count.
    if (!m_Used[index]) StartRecords(index, 1);
    m_Used[index] = true;
    ReadRecord(from, RecordAt(index));
    return true;
}

/// In slots that are all zero. Start values mostly are, too, and memory that nobody has written to costs none.
void DataTableBase::StartRecords(std::size_t first, std::size_t count) {
    // One record is made as a pattern, and only its pieces with something in them are copied. A
    // record of 2896 bytes has 12 pieces, the last of 80 bytes.
    std::vector<std::byte> start(m_nRecordSize);
    MakeRecord(start.data());
    constexpr std::size_t kPiece = 256;
    for (std::size_t from = 0; from < m_nRecordSize; from += kPiece) {
        const auto piece = std::span(start).subspan(from, std::min(kPiece, m_nRecordSize - from));
        if (std::ranges::all_of(piece, [](std::byte byte) { return byte == std::byte{0}; })) continue;
        for (std::size_t i = first; i < first + count; ++i) std::ranges::copy(piece, RecordAt(i) + from);
    }
}

void DataTableBase::Allocate(std::size_t slots) {
    // At least one slot is asked for, because calloc may give null for none, which would pass for
    // a lack of memory. An empty table thus has memory as well, and Find sees it as loaded.
    m_pOwn.reset(static_cast<std::byte*>(std::calloc(std::max<std::size_t>(slots, 1), m_nRecordSize)));
    if (!m_pOwn) throw std::bad_alloc();
    m_pRecords = m_pOwn.get();
    m_nSlots = slots;
    m_Used.assign(slots, false);
    // Where all slots count, each can be looked up without having been read, so all need their
    // start values now.
    if (m_Info.count != TableCount::Slots) return;
    StartRecords(0, slots);
    m_Used.assign(slots, true);
    m_nCount = slots;
}

void DataTableBase::FinishCount() {
    if (m_Info.count == TableCount::Records) SetCount(m_nRead);
    if (m_Info.count == TableCount::Highest) {
        // Searches from the back: with slots 0 and 2 in use the count is 3, and with none it is 0.
        const auto highest = std::find(m_Used.rbegin(), m_Used.rend(), true);
        SetCount(static_cast<std::size_t>(m_Used.rend() - highest));
    }
}

// Sharing with the other servers of the machine. A table whose slots all count needs no number beside its records.

/// Whether shared memory of that size can hold this table's records.
bool DataTableBase::Fits(std::size_t bytes) const {
    // 0 when the table has no fixed number of slots, and then any whole number of records will do.
    // With 128 slots of 14 bytes it is 1792: 28 bytes fit, 30 are no whole number of records, and
    // 1806 are too many.
    const std::size_t most = m_Info.slots * m_nRecordSize;
    if (m_Info.count == TableCount::Slots) return bytes == most;
    return bytes > 0 && bytes % m_nRecordSize == 0 && (most == 0 || bytes <= most);
}

bool DataTableBase::Attach() {
    if (m_Info.name.empty()) return false;
    std::span<std::byte> records = FindBlock();
    // The mapping is only asked when the shared block had nothing.
    if (records.empty() && g_pServer->IsTableMappingOn()) {
        FileMappingEntry& mapping = CFileMappingTester::GetInstance().GetMapping(m_Info.name);
        if (mapping.Open() && mapping.IsComplete() && Fits(mapping.Records().size())) records = mapping.Records();
    }
    if (records.empty()) return false;
    MoveTo(records);
    AfterLoading(TableSource::SharedMemory);
    return true;
}

/// The records that another server has put into the shared block, empty until all are there.
std::span<std::byte> DataTableBase::FindBlock() const {
    if (!g_pServer->IsSharedBlockOn()) return {};
    const std::span<std::byte> block = g_pServer->FindSharedBlock(m_Info.name);
    std::size_t bytes = m_Info.slots * m_nRecordSize;
    std::span<std::byte> info;
    if (m_Info.count != TableCount::Slots || m_Info.alwaysCounts) {
        info = g_pServer->FindSharedBlock(CountBlockName(m_Info.name));
        // Without a count nobody can tell how many records are good.
        if (info.size() < sizeof(std::int32_t)) return {};
    }
    if (m_Info.count != TableCount::Slots) {
        const std::atomic_ref count(*reinterpret_cast<std::int32_t*>(info.data()));
        // A count of 0 or less gives 0 bytes, which Fits refuses. The acquire goes with the
        // release in ShareInBlock: who sees the count sees the records.
        bytes = static_cast<std::size_t>(std::max(count.load(std::memory_order_acquire), 0)) * m_nRecordSize;
    } else if (std::ranges::all_of(block, [](std::byte byte) { return byte == std::byte{0}; })) {
        return {};
    } else if (HasMark() && block.size() >= bytes + kMarkSize &&
               MarkBehind(block, bytes).load(std::memory_order_acquire) == 0) {
        return {};  // somebody is just filling it, or was killed over it
    }
    // The block may be larger than the records, so only their part is handed out.
    return Fits(bytes) && bytes <= block.size() ? block.first(bytes) : std::span<std::byte>();
}

void DataTableBase::Share() {
    if (m_Info.name.empty() || m_nCount == 0) return;
    if (g_pServer->IsSharedBlockOn()) ShareInBlock();
    if (g_pServer->IsTableMappingOn()) ShareInMapping();
}

// Once a table is complete nobody writes into it any more: who comes too late keeps his own records.

void DataTableBase::ShareInBlock() {
    if (!FindBlock().empty()) return;
    const std::int32_t count = GetCount();
    // Only the records that count are shared, not the free slots behind them.
    const std::size_t bytes = GetMemory().size();
    const std::span<std::byte> block = g_pServer->CreateSharedBlock(m_Info.name, bytes + (HasMark() ? kMarkSize : 0));
    if (block.empty()) return;
    MoveTo(block.first(bytes));
    // Must come after the copying in MoveTo, as other servers take the records once they see the
    // 1.
    if (HasMark()) MarkBehind(block, bytes).store(1, std::memory_order_release);
    if (m_Info.count == TableCount::Slots) return;
    const std::span<std::byte> info = g_pServer->CreateSharedBlock(CountBlockName(m_Info.name), sizeof count);
    // The records are in the block by now, but without this count FindBlock won't give them to
    // anybody.
    if (info.empty()) return;
    std::atomic_ref(*reinterpret_cast<std::int32_t*>(info.data())).store(count, std::memory_order_release);
}

void DataTableBase::ShareInMapping() {
    FileMappingEntry& mapping = CFileMappingTester::GetInstance().GetMapping(m_Info.name);
    if (!mapping.OpenOrCreate(GetMemory().size()) || mapping.IsComplete()) return;
    MoveTo(mapping.Records());
    // Comes last, because Attach takes a mapping as soon as it is complete.
    mapping.MarkComplete();
}

/// From now on the records are those of the memory. Own ones are copied into it first.
void DataTableBase::MoveTo(std::span<std::byte> memory) {
    if (m_pOwn) std::ranges::copy(GetMemory(), memory.begin());
    m_pOwn.reset();
    m_pRecords = memory.data();
    // The free slots are gone after this: 40 names of 14 bytes in 128 slots become 560 bytes with
    // 40 slots.
    m_nSlots = m_nCount = memory.size() / m_nRecordSize;
}
