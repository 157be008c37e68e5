/*
 * Parses the worlds, models and tables in the sample folder, so a mistake in its data shows up as
 * a failed test, and checks how table files get their numbers. The paths are relative: the tests
 * must run in the folder that contains sample.
 */
#include "host/data_files.h"
#include "host/host_tables.h"
#include "host/level_file.h"
#include "host/model_file.h"
#include "host/module_link.h"
#include "host/text_file.h"

#include <gtest/gtest.h>
#include <unistd.h>
#include <fstream>

namespace fs = std::filesystem;

using namespace host;

namespace {

TEST(Sample, AllFilesAreSound) {
    // Levels name their classes, so the module has to be linked before a level can be parsed.
    const std::span<const ClassDef* const> classes = LinkModule(SetMasterDatabase, ObjectDLLSetup).classes;
    const DataFiles files({"sample"});
    for (const fs::directory_entry& entry : fs::directory_iterator("sample/worlds")) {
        const std::string name = "worlds/" + entry.path().filename().string();
        const Level level = ParseLevel(files.ReadText(name).value(), name, classes);
        EXPECT_FALSE(level.boxes.empty()) << name;
        EXPECT_FALSE(level.objects.empty()) << name;
    }
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator("sample/models")) {
        if (entry.is_directory()) continue;
        const std::string name = fs::relative(entry.path(), "sample").string();
        EXPECT_NO_THROW(ParseModel(files.ReadText(name).value(), name));
    }
    EXPECT_NO_THROW(ReadHostTables("sample/tables"));
}

TEST(HostTableFolder, TakesTheNumbersFromTheFileNames) {
    const fs::path folder = fs::temp_directory_path() / ("tables_test." + std::to_string(getpid()));
    fs::create_directories(folder);
    // The temporary stream closes at the end of the statement, so the text is on disk before the
    // folder is read.
    std::ofstream(folder / "007_nodes.txt") << "id:i\n5\n";
    std::ofstream(folder / "061_empty.txt") << "id:i\n";
    // Has no number in its name and is skipped; its text would not pass as a table.
    std::ofstream(folder / "notes.txt") << "no table\n";

    const std::map<int, HostTable> tables = ReadHostTables(folder);
    EXPECT_EQ(tables.size(), 1u);  // a table without rows counts as missing
    EXPECT_TRUE(tables.contains(7));

    // 7 and 007 are the same number, and two files for one table are an error, even though this
    // one has no rows.
    std::ofstream(folder / "7.txt") << "id:i\n";
    EXPECT_THROW(ReadHostTables(folder), TextFileError);
    fs::remove_all(folder);
}

}  // namespace
