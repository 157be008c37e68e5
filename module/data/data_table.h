// The frame of all data tables. A table says what its records are, and the frame finds them: in memory that another
// server of the machine has filled, in the tables of the hosting server, or in a file. Once it has read them itself, it
// shares them.
//
//     class BoxTable : public DataTable<DistributionBoxBute> {
//     public:
//         BoxTable() : DataTable({.name = "CDistributionBoxButeMgr", .file = "rez\\butes\\bf037.ltc", ...}) {}
//         void Read(RecordReader& from, DistributionBoxBute& box) override;
//     };
#pragma once

#include "data/record_reader.h"

#include <cstddef>
#include <cstdlib>
#include <memory>
#include <new>
#include <span>
#include <string>
#include <vector>

enum class TableCount {
    Records,  ///< as many as were read, at most the slots: a record in a higher slot can't be found
    Highest,  ///< up to the highest slot that holds a record
    Slots,    ///< always all of them
};

struct TableInfo {
    std::string name;                   ///< of its shared memory; without one it isn't shared
    std::string file;                   ///< with backslashes
    const char* key;                    ///< every list of that key in the file is a record
    const char* failure;                ///< what the log says when there is no file
    int hostTable = -1;                 ///< -1: the hosting server never has it
    std::size_t slots = 0;              ///< 0: as many as there are records
    const char* slotKey = nullptr;      ///< the field that says in which slot a record goes; else they stand in order
    HostColumn slotColumn = kNoColumn;  ///< the same for rows
    TableCount count = TableCount::Records;
    bool hostMay = true;        ///< with "USE_BUTETABLEDATA" the hosting server's table goes before the file, too
    bool alwaysCounts = false;  ///< the shared records are good only with a number beside them, also if all slots count
};

enum class TableSource { SharedMemory, Host, File };

class DataTableBase {
public:
    DataTableBase(TableInfo info, std::size_t recordSize);
    virtual ~DataTableBase();
    DataTableBase(const DataTableBase&) = delete;
    DataTableBase& operator=(const DataTableBase&) = delete;

    /// From the first source that has it. False when there is none, or when the hosting server must have it and hasn't.
    bool Load();
    void Clear();

    int GetCount() const { return m_nCount; }
    std::span<const std::byte> GetMemory() const { return {m_pRecords, m_nCount * m_nRecordSize}; }

    /// The loaded table with that name; null when there is none.
    static const DataTableBase* Find(std::string_view name);

protected:
    // The steps of Load, for tables that take another way.
    bool Attach();
    bool LoadFromHost();
    bool LoadFromFile();
    /// Null when there is none, or an empty one. It is named in the log if the server can't start without it.
    static const HostTable* FindHostTable(int number);

    // What a table may do differently.

    virtual std::int64_t SlotOf(std::int32_t number) const { return number; }  ///< of `slotKey` or `slotColumn`
    virtual void FillFromFile(const CLTADocument& file, TableReport& report);
    virtual bool FillFromHost(const HostTable& table);
    virtual void BeforeSharing() {}            ///< the own records are complete and may still be changed
    virtual void AfterLoading(TableSource) {}  ///< they stay where they are from now on: the time to build an index

    virtual void ReadRecord(RecordReader& from, std::byte* record) = 0;
    virtual void MakeRecord(std::byte* record) = 0;
    virtual bool IsEmptyPlace(RecordReader&) { return false; }  ///< only counts as read, and stays all zero

    void Allocate(std::size_t slots);
    void SetCount(std::size_t count) { m_nCount = std::min(count, m_nSlots); }
    std::byte* RecordAt(std::size_t slot) { return m_pRecords + slot * m_nRecordSize; }

    const TableInfo m_Info;
    std::size_t m_nRead = 0;  ///< records or lists, a slot that was filled twice counts twice

private:
    struct Free {
        void operator()(std::byte* memory) const { std::free(memory); }
    };

    std::int64_t ReadSlot(RecordReader& from) const;
    bool Place(RecordReader& from, std::int64_t slot);
    void StartRecords(std::size_t first, std::size_t count);
    void FinishCount();
    bool HasMark() const { return m_Info.count == TableCount::Slots && !m_Info.alwaysCounts; }  ///< in a shared block
    bool Fits(std::size_t bytes) const;
    std::span<std::byte> FindBlock() const;
    void Share();
    void ShareInBlock();
    void ShareInMapping();
    void MoveTo(std::span<std::byte> memory);

    const std::size_t m_nRecordSize;
    std::unique_ptr<std::byte, Free> m_pOwn;
    std::byte* m_pRecords = nullptr;  ///< the own ones or shared ones
    std::size_t m_nSlots = 0;
    std::size_t m_nCount = 0;
    std::vector<bool> m_Used;  ///< slots that hold a record
};

template <class Record>
class DataTable : public DataTableBase {
    static_assert(std::is_trivially_copyable_v<Record>);

public:
    explicit DataTable(TableInfo info) : DataTableBase(std::move(info), sizeof(Record)) {}

    const Record* Get(std::int64_t index) const {
        return index >= 0 && index < GetCount() ? &Records()[static_cast<std::size_t>(index)] : nullptr;
    }
    std::span<const Record> Records() const {
        return {reinterpret_cast<const Record*>(GetMemory().data()), static_cast<std::size_t>(GetCount())};
    }

protected:
    /// A record begins with its start values. One whose slot is used already keeps what the new one doesn't say.
    virtual void Read(RecordReader& from, Record& record) = 0;

    Record& At(std::size_t slot) { return *reinterpret_cast<Record*>(RecordAt(slot)); }

private:
    void ReadRecord(RecordReader& from, std::byte* record) final { Read(from, *reinterpret_cast<Record*>(record)); }
    void MakeRecord(std::byte* record) final { new (record) Record(); }
};
