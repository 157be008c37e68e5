/*
 * Writes effect files in a text and a binary form into a temporary folder and checks the names
 * that ListClientEffects finds. They come back file by file, and some problems appear as an entry
 * among them instead of failing the call.
 */
#include "host/module_link.h"
#include "world/special_fx.h"

#include <gtest/gtest.h>

#include <unistd.h>
#include <filesystem>
#include <fstream>

namespace {

class EffectFiles : public testing::Test {
protected:
    ~EffectFiles() override { std::filesystem::remove_all(m_Folder); }

    void Write(const char* name, std::string_view contents) {
        std::filesystem::create_directories(m_Folder / "ClientFX");
        // The stream closes at the end of this statement, so the file is complete before List
        // reads it. Binary mode keeps the line ends as given.
        std::ofstream(m_Folder / "ClientFX" / name, std::ios::binary) << contents;
    }
    std::vector<std::string> List(bool expected) {
        std::vector<std::string> names;
        EXPECT_EQ(ListClientEffects(m_Folder.string(), names), expected);
        return names;
    }

    using Names = std::vector<std::string>;
    // The process number keeps runs at the same time out of each other's folder.
    std::filesystem::path m_Folder =
        std::filesystem::temp_directory_path() / ("effect-files-" + std::to_string(getpid()));
};

TEST_F(EffectFiles, NameTheirEffects) {
    EXPECT_EQ(List(true), Names{"<error> - Couldn't locate a .fcf!"});

    Write("a.fcf",
          "siblings: 1\r\nName: folder one\r\nA: 1\r\nB: 2\r\nChildren: 1\r\nC: 4000000000\r\nCount: 2\r\n"
          "Name: Big fire\r\nA: 1\r\nB: 2\r\nC: 3\r\nD: 4\r\n"
          "Name: Smoke\r\nA: 1\r\nB: 2\r\nC: 3\r\nD: 4\r\n");
    std::string binary;
    const auto number = [&](std::uint32_t value) {
        binary.append(reinterpret_cast<const char*>(&value), sizeof value);
    };
    const auto text = [&](const std::string& value) {
        number(static_cast<std::uint32_t>(value.size())), binary += value;
    };
    number(1);
    text("folder");
    // The last value is the count of effects that follow, as in the text form.
    for (const std::uint32_t value : {5u, 6u, 1u, 7u, 2u}) number(value);
    for (const std::string& name : {std::string("Rain"), std::string(64, 'x')}) {
        text(name);
        for (const std::uint32_t value : {1u, 2u, 3u, 4u}) number(value);
    }
    Write("b.fcf", binary);
    // Four zero bytes make a folder count of 0, so this file adds no names.
    Write("c.fcf", std::string(4, '\0'));
    EXPECT_EQ(List(true), (Names{"Big fire", "Smoke", "Rain", "<error> - FxName too long!"}));

    number(0xFFFFFFFF);
    // The cut falls inside a name: 4 bytes of count, 10 for the folder's name, 20 for its numbers
    // and 4 of length leave 2 of Rain's letters.
    Write("b.fcf", binary.substr(0, 40));
    List(false);
}

}  // namespace
