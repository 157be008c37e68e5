// pack_tables FROM TO: packs the tables in FROM/butes/ into TO/rez/butes/, with the key that FROM/Setting.ini names.
// "bf037-supply-boxes.txt" becomes "bf037.ltc". FROM/log_texts.txt becomes a file of log texts, and the scripts below
// FROM/scripts/ go scrambled to the same places below TO/. FROM/ways/arena.txt, how bots walk there, becomes
// TO/arena.apf.
#include "data/ini_reader.h"
#include "data/lta.h"
#include "data/weapon_bute.h"
#include "host/text_file.h"
#include "script/scramble.h"
#include "tools/pack_tables/pack.h"
#include "tools/whole_file.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

namespace fs = std::filesystem;

namespace {

// A file that can't be opened gives an empty text, as one with nothing in it does. A mark at the
// start is cut off so that it doesn't become the first letters of a table or script.
std::string ReadFile(const fs::path& path) {
    std::ifstream stream(path, std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(stream), {});
    return text.starts_with(host::kUnicodeMark) ? text.substr(host::kUnicodeMark.size()) : text;
}

/// The server finds as many weapons as there are, so numbers that the table leaves out get something that is none.
std::string FillWeaponNumbers(const CLTADocument& table) {
    std::set<int> numbers;
    for (const CLTAElement* const weapon : FindLTALists(table.Root(), "Weapon")) {
        const CLTAElement* const number = FindLTAChild(*weapon, "WeaponIndex");
        if (number && number->Value(1)) numbers.insert(std::atoi(std::string(number->Value(1)->Text()).c_str()));
    }
    std::string places;
    // Only gaps below the largest number are filled: a table with 0, 1 and 4 gets 2 and 3. The cap
    // at kMaxWeapons keeps one huge number from adding places without end.
    const int end = numbers.empty() ? 0 : std::min(*numbers.rbegin(), kMaxWeapons);
    for (int number = 0; number < end; ++number)
        if (!numbers.contains(number))
            places += "(Weapon (WeaponIndex " + std::to_string(number) + ") (WeaponName DummyWeapon))\n";
    return places;
}

/// What is wrong in the table is told, and the rest of it packed nevertheless.
void PackTable(const fs::path& from, const fs::path& folder, const PackKey& key) {
    std::string text = BlankComments(ReadFile(from));
    CLTADocument table;
    if (!ParseLTAText(text, table)) std::fprintf(stderr, "%s: the brackets are nested too deep\n", from.c_str());
    for (const LTAProblem& problem : table.Problems()) {
        std::fprintf(stderr, "%s:%d: %s\n", from.c_str(), problem.m_nLine, problem.m_Text.c_str());
    }

    text += FillWeaponNumbers(table);
    const std::string stem = from.stem().string();
    // A name without a dash is used whole, since substr stops at the end when find gives npos.
    const fs::path to = folder / (stem.substr(0, stem.find('-')) + ".ltc");
    // main empties the folder first, so a file that exists comes from this run: bf037-a.txt and
    // bf037-b.txt would both become bf037.ltc.
    if (fs::exists(to))
        throw std::runtime_error(from.string() + ": another file also becomes " + to.filename().string());
    WriteWholeFile(to, PackText(text, key));
}

// The type passed in sets the width in the file, which is why callers cast sizes to a fixed one.
// The bytes keep the order of the machine.
template <class Number>
void Append(std::string& bytes, Number number) {
    bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

/// One text a line; lines that begin with "#" say something about them.
void PackLogTexts(const fs::path& from, const fs::path& file) {
    std::ifstream lines(from);
    std::string records;
    std::int64_t count = 0;
    for (std::string line; std::getline(lines, line);) {
        // Such a line takes no number, while an empty one does: with "#x", "A", "" and "B" the
        // texts get 0, 1 and 2. A line put in the middle therefore moves the numbers of the later
        // texts.
        if (line.starts_with('#')) continue;
        const std::u16string text = fs::path(line).u16string();
        Append(records, count++);
        // Counts UTF-16 units, not letters. "Hi" makes a record of 8 + 4 + 2 * 2 = 16 bytes.
        Append(records, static_cast<std::uint32_t>(text.size()));
        for (const char16_t unit : text) Append(records, unit);
    }
    std::string header;
    Append(header, static_cast<std::uint32_t>(count));
    // Size of the records alone, without the 8 bytes of this header.
    Append(header, static_cast<std::uint32_t>(records.size()));
    fs::create_directories(file.parent_path());
    WriteWholeFile(file, header + records);
}

void PackScripts(const fs::path& from, const fs::path& to, const ScriptCipher& cipher) {
    // With this a missing folder gives two empty loops instead of an exception.
    std::error_code missing;
    // Clears what the scripts' top folders held before, so that a script deleted from FROM doesn't
    // live on in TO. Names that FROM/scripts/ doesn't have are left alone, as the tables and texts
    // share TO.
    for (const fs::directory_entry& entry : fs::directory_iterator(from, missing))
        fs::remove_all(to / entry.path().filename());
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(from, missing)) {
        if (!entry.is_regular_file()) continue;
        fs::path file = to / fs::relative(entry.path(), from);
        fs::create_directories(file.parent_path());
        WriteWholeFile(file += ".enc", ScrambleScript(ReadFile(entry.path()), cipher));
    }
}

/// One way a line: numbers of its first and last path point, then all places on it. A line that is none is told.
void PackWays(const fs::path& from, const fs::path& file) {
    constexpr std::uint32_t kEnd = 0xFFFFFFFF;
    constexpr std::int32_t kPlainPoint = -1;
    std::istringstream lines(BlankComments(ReadFile(from)));
    std::vector<std::pair<std::uint32_t, std::vector<float>>> ways;
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        // Comments are blanks by now and skipped here, but their lines still count for the
        // messages.
        if (line.find_first_not_of(" \t\r") == line.npos) continue;
        std::istringstream words(line);
        std::uint32_t start = 0, end = 0;
        words >> start >> end;
        std::vector<float> places{std::istream_iterator<float>(words), {}};
        // Reading stops at the first word that is no number, before the end of the line, so eof
        // shows that all words were read. Three numbers make a place.
        if (words.eof() && !places.empty() && places.size() % 3 == 0)
            ways.emplace_back(end << 16 | start, std::move(places));
        else
            std::fprintf(stderr, "%s:%d: expected: POINT POINT  X Y Z  X Y Z ...\n", from.c_str(), number);
    }
    std::string index, records;
    // Offsets count from the start of the file, so the size of the index must be known first. Two
    // ways make 2 * 12 + 4 = 28: the first record begins at 28, and with two places it takes 4 +
    // 24 + 8 = 36 bytes, so the second begins at 64.
    const std::size_t indexSize = ways.size() * 12 + sizeof kEnd;
    for (const auto& [key, numbers] : ways) {
        Append(index, key);
        Append(index, static_cast<std::uint32_t>(indexSize + records.size()));
        Append(index, std::uint32_t{0});
        const std::size_t count = numbers.size() / 3;
        Append(records, static_cast<std::uint32_t>(count));
        for (std::size_t i = 0; i < count * 3; ++i) Append(records, numbers[i]);
        for (std::size_t i = 0; i < count; ++i) Append(records, kPlainPoint);
    }
    Append(index, kEnd);
    WriteWholeFile(file, index + records);
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("pack_tables FROM TO\n", stderr);
        return 2;
    }
    try {
        const fs::path from = argv[1], to = argv[2];
        const fs::path folder = to / "rez" / "butes";
        // Old tables go first, or PackTable would take them for a second file with the same name.
        fs::remove_all(folder);
        fs::create_directories(folder);
        const std::string settingsText = ReadFile(from / "Setting.ini");
        CIniReader settings;
        settings.Parse(settingsText, CIniReader::Echo::Off);
        const PackKey key = ParsePackKey(settings.GetString("GameMgmt", "TableKey"));
        PackLogTexts(from / "log_texts.txt", to / "rez" / "NationMsz" / "MSG_DEFINE_ServerApp_Log.msz");
        PackScripts(from / "scripts", to,
                    ParseScriptCipher(settings.GetString("GameMgmt", "ScriptKey"),
                                      settings.GetString("GameMgmt", "ScriptLetters")));
        // The folder of ways may be missing; the one of tables may not, and its iterator throws.
        std::error_code missing;
        for (const fs::directory_entry& entry : fs::directory_iterator(from / "ways", missing))
            if (entry.path().extension() == ".txt")
                PackWays(entry.path(), to / entry.path().filename().replace_extension(".apf"));
        for (const fs::directory_entry& entry : fs::directory_iterator(from / "butes")) {
            if (entry.path().extension() == ".txt") PackTable(entry.path(), folder, key);
        }
        WriteWholeFile(to / "Setting.ini", settingsText);  // the last one: it says that all are packed
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
