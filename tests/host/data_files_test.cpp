/*
 * Looks up, reads and checksums files below a list of data folders. The fixture writes a small
 * tree into a temporary folder and removes it at the end. The same model lies in two folders with
 * different text and letter case, so the text that is read tells which folder won.
 */
#include "host/data_files.h"

#include <gtest/gtest.h>
#include <unistd.h>
#include <fstream>

namespace fs = std::filesystem;

using namespace host;

namespace {

class DataFilesTest : public testing::Test {
protected:
    // The process id is in the name so that two runs at the same time don't delete each other's
    // files.
    DataFilesTest() : m_Top(fs::temp_directory_path() / ("data_files_test." + std::to_string(getpid()))) {
        Write("secret.txt", "outside");
        Write("first/Rez/Models/Player.txt", "first");
        Write("second/rez/models/player.txt", "second");
        Write("second/Rez/Sounds/Bang.wav", "0123456789");
    }
    ~DataFilesTest() override { fs::remove_all(m_Top); }

    void Write(const fs::path& name, std::string_view text) const {
        fs::create_directories((m_Top / name).parent_path());
        std::ofstream(m_Top / name) << text;
    }

    // It must be declared before m_Files, which is built from it.
    fs::path m_Top;
    // Earlier folders win, and one that doesn't exist is passed over. The object is built before
    // the constructor writes the files, so its lookups can't rest on a list made at that moment.
    DataFiles m_Files{{m_Top / "missing", m_Top / "first", m_Top / "second"}};
};

TEST_F(DataFilesTest, LetterCaseAndSlashesDontMatter) {
    // The last name goes through a folder x that doesn't exist; x and the dots after it cancel out
    // in the name.
    for (const char* name : {"Rez/Models/Player.txt", "REZ\\models\\PLAYER.TXT", "\\rez//./models/x/../player.txt"}) {
        EXPECT_EQ(m_Files.ReadText(name), "first") << name;
    }
    EXPECT_EQ(m_Files.ReadText("rez\\sounds/bang.WAV"), "0123456789");
}

TEST_F(DataFilesTest, NothingOutsideTheFoldersIsFound) {
    const fs::path secret = m_Top / "secret.txt";
    ASSERT_TRUE(fs::exists(secret));
    // The last name is 23 characters long, with a null after the 21 of a real file. If the lookup
    // stopped at the null, it would find that file.
    const std::string names[] = {"../secret.txt",
                                 "..\\secret.txt",
                                 "Rez/../../secret.txt",
                                 secret.string(),
                                 "",
                                 "Rez/Models",
                                 "..",
                                 std::string("Rez/Models/Player.txt\0x", 23)};
    for (const std::string& name : names) EXPECT_EQ(m_Files.Find(name), std::nullopt) << name;
}

TEST_F(DataFilesTest, StreamsSeekAndStopAtTheEnd) {
    const std::unique_ptr<DataStream> stream = m_Files.Open("Rez/Sounds/Bang.wav");
    ASSERT_TRUE(stream);
    EXPECT_EQ(stream->Length(), 10u);
    char bytes[16] = {};
    stream->Seek(7);
    EXPECT_EQ(stream->Read(bytes, sizeof bytes), 3u);
    stream->Seek(2);  // also after the end was met
    EXPECT_EQ(stream->Read(bytes, 2), 2u);
    // The second read fills two bytes with 23. The 9 is left from the first read of 789, which
    // shows that nothing was written past the count asked for.
    EXPECT_EQ(std::string_view(bytes, 3), "239");
    EXPECT_EQ(m_Files.Open("Rez/Sounds"), nullptr);
}

TEST_F(DataFilesTest, TextsStandForLevelsAndModels) {
    // The ending is replaced by .txt, so the text file answers for a model that isn't there.
    const std::optional<NamedText> model = m_Files.ReadDescription("rez\\models\\Player.ltb");
    ASSERT_TRUE(model);
    EXPECT_EQ(model->text, "first");
    EXPECT_EQ(model->file, m_Top / "first/Rez/Models/Player.txt");
    EXPECT_FALSE(m_Files.ReadDescription("rez.old\\player"));
}

TEST_F(DataFilesTest, ChecksumsAreSixteenDigitsOfTheContent) {
    Write("first/empty", "");
    // An empty file has a checksum as well; only a file that can't be found gives nullopt.
    EXPECT_EQ(m_Files.Checksum("empty"), "cbf29ce484222325");
    EXPECT_NE(m_Files.Checksum("Rez/Models/Player.txt"), m_Files.Checksum("Rez/Sounds/Bang.wav"));
    EXPECT_EQ(m_Files.Checksum("missing"), std::nullopt);
}

}  // namespace
