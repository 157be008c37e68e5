// Tables that a test writes, and servers that read them:
//
//     WriteTable("bf037.ltc", "(DistributionBox (BoxType 0) (BonusType 1))");
//     TableServer server = Start();
//     ASSERT_TRUE(LoadDistributionBoxTable());
#pragma once

#include "data/data_table.h"
#include "data/host_tables.h"
#include "data/table_memory.h"
#include "host/headless_engine.h"
#include "host/host_tables.h"
#include "tests/support/sample_tables.h"
#include "tools/pack_tables/pack.h"

#include <gtest/gtest.h>
#include <unistd.h>
#include <filesystem>
#include <fstream>
#include <iterator>

/// A server with files of its own. Its shared memory is that of all servers in the test.
class TableServer {
public:
    TableServer(const std::filesystem::path& folder, const std::string& sharedPrefix) {
        m_Engine.SetDataFolders({folder});
        m_Engine.SetSharedPrefix(sharedPrefix);
        m_Engine.onPrint = [this](PrintLevel level, std::string_view text) {
            if (level == PrintLevel::Error) errors += std::string(text) + "\n";
        };
    }
    ~TableServer() { ClearAllTables(); }

    HeadlessEngine* operator->() { return &m_Engine; }

    /// Rows of a host table with the columns of the sample's file: "003_items.txt". From then on such tables go before
    /// files.
    void SetHostRows(const std::string& sampleFile, const std::string& rows) {
        m_Engine.SetTable(kOptionsTable, host::ParseHostTable("name:t value:i\nUSE_TABLEDATA 1\n", "options"));
        m_Engine.SetTable(std::stoi(sampleFile), MakeTable(sampleFile, rows));
    }

    std::string errors;

private:
    HeadlessEngine m_Engine{LinkModule(SetMasterDatabase, ObjectDLLSetup)};
};

class TableFixture : public testing::Test {
protected:
    TableFixture() { std::filesystem::create_directories(m_Folder / "rez/butes"); }
    ~TableFixture() override {
        std::filesystem::remove_all(m_Folder);
        std::filesystem::remove_all("/dev/shm/" + m_Name + "-" + std::to_string(getuid()));
    }

    TableServer Start() { return TableServer(m_Folder, m_Name); }

    void WriteTable(const std::string& name, std::string_view text) {
        const std::vector<std::byte> packed = PackText(text, {});
        std::ofstream(m_Folder / "rez/butes" / name, std::ios::binary)
            .write(reinterpret_cast<const char*>(packed.data()), static_cast<std::streamsize>(packed.size()));
    }

    std::string m_Name = "tables-test-" + std::to_string(getpid());
    std::filesystem::path m_Folder = std::filesystem::temp_directory_path() / m_Name;
};

inline std::vector<std::byte> CopyTable(std::string_view name) {
    const DataTableBase* const table = DataTableBase::Find(name);
    EXPECT_TRUE(table) << name;
    if (!table) return {};
    const std::span<const std::byte> memory = table->GetMemory();
    return {memory.begin(), memory.end()};
}

/// The byte at which two tables begin to differ, -1 when they are the same.
inline std::ptrdiff_t FirstDifference(const std::vector<std::byte>& a, const std::vector<std::byte>& b) {
    const auto place = std::ranges::mismatch(a, b).in1;
    return place == a.end() && a.size() == b.size() ? -1 : place - a.begin();
}
