// Servers whose files are damaged start and play, or say which file is to blame. For a long run, and one with other
// damage:
//
//     DAMAGED_FILES=2000 DAMAGE_SEED=7 ./test '*DamagedFiles*'

#include "script/scramble.h"
#include "tests/match/match_player.h"
#include "tests/support/file_damage.h"
#include "tests/support/trial.h"

#include <sys/resource.h>

namespace fs = std::filesystem;

namespace {

// Sorted because the file system may list files in any order: a seed picks by position, so the
// same seed must find the same list.
std::vector<fs::path> ListFiles(const fs::path& folder, std::string_view ending) {
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && entry.path().string().ends_with(ending)) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

// The highest use so far, not the present one: it never falls, so a difference of two calls shows
// by how much the peak has grown. Linux counts it in kilobytes.
long UsedMegabytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
}

enum class FileKind { Table, HostTable, Script, Navigation, Level, Options, Others };

// The names are picked by position, so they must stay in the order of the enumeration.
std::string NameOfKind(const testing::TestParamInfo<FileKind>& info) {
    constexpr const char* kNames[] = {"Table", "HostTable", "Script", "Navigation", "Level", "Options", "Others"};
    return kNames[static_cast<int>(info.param)];
}

// Each trial writes damaged copies into the test's folder, then starts a server that searches this
// folder before the sample. The server may play on or refuse, but if it doesn't play, an error has
// to name one of the damaged files. All choices are drawn from one seeded source, so an added or
// moved draw changes what a given seed damages.
class DamagedFiles : public MatchPlayer, public testing::WithParamInterface<FileKind> {
protected:
    /// A damaged copy, which the server finds before the sound one.
    void Damage(const fs::path& file, const fs::path& top) {
        const std::string sound = ReadFile(file), name = file.filename();
        std::string damaged;
        // About one file in eight is damaged as raw bytes whatever its kind, so the unpacking
        // itself meets broken input too.
        if (damage.Below(8) == 0) {
            damaged = damage.Bytes(sound);
        } else if (name.ends_with(".ltc")) {
            const PackKey key = ParsePackKey(ReadSampleSettings().GetString("GameMgmt", "TableKey"));
            // Unpacks, damages the text and packs it again. Damage to the packed bytes might be
            // stopped by the unpacking and never reach the code that reads the table.
            damaged = PackLikeSample(damage.Text(*UnpackText(std::as_bytes(std::span(sound)), key)));
        } else if (name.ends_with(".enc")) {
            const CIniReader settings = ReadSampleSettings();
            const ScriptCipher cipher = ParseScriptCipher(settings.GetString("GameMgmt", "ScriptKey"),
                                                          settings.GetString("GameMgmt", "ScriptLetters"));
            // The same way for scripts: scrambled again with the cipher that opened them, so the
            // damage arrives as damaged text.
            damaged = ScrambleScript(damage.Text(DescrambleScript(sound, cipher)), cipher);
        } else if (name.ends_with(".txt") || name.ends_with(".ini")) {
            damaged = damage.Text(sound);
        } else {
            damaged = damage.Bytes(sound);
        }
        // Keeps the path below the top folder: sample/tables/a.txt with the top "sample" becomes
        // tables/a.txt in the test's folder, where the server looks for it.
        WriteFile(fs::relative(file, top), damaged);
        names.push_back(name);
    }
    // The list must not be empty, as one of its entries is taken without a check.
    void DamageOneOf(const std::vector<fs::path>& files, const fs::path& top) {
        Damage(files[damage.Below(files.size())], top);
    }
    void DamageAll(const std::vector<fs::path>& files, const fs::path& top) {
        for (const fs::path& file : files) Damage(file, top);
    }

    /// Levels of engines that check nothing.
    void SpoilProperties() {
        const auto classes = LinkModule(&SetMasterDatabase, &ObjectDLLSetup).classes;
        for (const fs::path& file : ListFiles("sample/worlds", ".txt")) {
            host::Level level = host::ParseLevel(ReadFile(file), file.string(), classes);
            // Makes 1 to 20 attempts; one that meets an object without properties is spent without
            // changing anything.
            for (std::size_t count = 1 + damage.Below(20); count > 0; --count) {
                ObjectCreateInfo& info = level.objects[damage.Below(level.objects.size())].info;
                if (info.properties.empty()) continue;
                std::string& value = info.properties[damage.Below(info.properties.size())].second;
                // Puts a number in place of the text up to the next space. In "10 20 30" a start
                // at 3 finds the space at 5 and leaves a number and " 30"; with no space after the
                // start, the whole value is replaced.
                const std::size_t place = value.find(' ', damage.Below(value.size()));
                value = place == value.npos ? damage.Number() : damage.Number() + value.substr(place);
                // Position and scale are also kept outside the properties, so they are read again;
                // otherwise the object would keep its sound ones.
                info.Read("Pos", info.position);
                info.Read("Scale", info.scale);
            }
            // Hands the level to the engine directly, under the name of the world file, so no
            // damaged file is written.
            engine.SetLevel(file.stem().string() + ".dat", std::move(level));
        }
        names.emplace_back("a level");
    }

    void DamageSome() {
        const fs::path packed = PackedTables();
        switch (GetParam()) {
            case FileKind::Table: return DamageOneOf(ListFiles(packed / "rez", ".ltc"), packed);
            case FileKind::HostTable: {
                // As soon as this folder exists the server reads its tables from here and no
                // longer from the sample, so the sound ones have to be here too.
                fs::copy("sample/tables", folder / "tables");  // this folder counts as a whole
                // The same table may be picked twice. The damage doesn't add up, as each copy is
                // made from the sound file.
                for (int count = 0; count < 3; ++count) DamageOneOf(ListFiles("sample/tables", ".txt"), "sample");
                return;
            }
            case FileKind::Script:
                for (int count = 0; count < 4; ++count) DamageOneOf(ListFiles(packed, ".enc"), packed);
                return;
            case FileKind::Navigation:
                // Tosses a coin for each kind of file, so files of one kind can be damaged while
                // those that belong to them stay sound.
                for (const char* ending : {".nav", ".nav5", ".nav5_wall", ".ref", ".apf"})
                    if (damage.Below(2) == 0) DamageAll(ListFiles(packed, ending), packed);
                return;
            case FileKind::Level:
                if (damage.Below(4) != 0) return SpoilProperties();
                return DamageAll(ListFiles("sample/worlds", ".txt"), "sample/worlds");
            case FileKind::Options:
                if (damage.Below(4) == 0) return Damage(packed / "Setting.ini", packed);
                return Damage(damage.Below(2) ? "sample/strict/GameOption.ini" : "sample/GameOption.ini",
                              damage.Below(2) ? "sample/strict" : "sample");
            case FileKind::Others:
                if (damage.Below(2) == 0) return DamageOneOf(ListFiles(packed, ".msz"), packed);
                return DamageOneOf(ListFiles("sample/models", ".txt"), "sample");
        }
    }

    void Play(const std::string& matchName) {
        // Set before the start, because a server that refuses its files says so while it starts.
        engine.onPrint = [this](PrintLevel level, std::string_view text) {
            if (level == PrintLevel::Error) errors.emplace_back(text);
        };
        // The order decides which file is found: the damaged copies come first, and the rest is
        // filled from the sound folders.
        engine.SetDataFolders({folder, PackedTables(), "sample", "sample/worlds"});
        engine.SetTableFolder(fs::exists(folder / "tables") ? folder / "tables" : fs::path("sample/tables"));
        // A refused start is a permitted outcome. It leaves isPlayed false, and the test then asks
        // for an error that names a file.
        if (engine.Start(0) != StartResult::Ok) return;
        // Both random sources begin at fixed values, so the match itself adds no chance to what
        // the seed has chosen.
        SRand(1);
        SeedRandom(1);
        Describe(matchName);
        const auto people = host::OrderMatch(engine, description);
        if (people.empty()) return;
        match = std::make_unique<host::DemoMatch>(
            host::MakePlayground(engine, "sample", description, [](std::string_view) {}), people);
        frameTime = 0.05f;
        Run(12);
        // Reached after the whole run, so a match that was refused earlier doesn't count as
        // played.
        isPlayed = true;
        match->End();
        match.reset();
    }

    /// Whether an error names one of the files.
    bool IsBlamed() const {
        return std::ranges::any_of(errors, [this](const std::string& line) {
            return std::ranges::any_of(names, [&](const std::string& name) { return line.find(name) != line.npos; });
        });
    }

    // Replaced at the beginning of each trial by one with that trial's own seed.
    FileDamage damage{0};
    std::vector<std::string> names, errors;
    bool isPlayed = false;
};

TEST_P(DamagedFiles, LetServersStartAndPlay) {
    const int trials = Setting("DAMAGED_FILES", 1);
    const unsigned seed = static_cast<unsigned>(Setting("DAMAGE_SEED", 1));
    const std::vector<std::string> matches = ListSample();
    for (unsigned i = 0; i < static_cast<unsigned>(trials); ++i) {
        // Each trial has its own seed, so a failed one can be repeated alone: of the trials from
        // seed 7 on, the sixth is DAMAGE_SEED=12 with one file.
        damage = FileDamage(seed + i);
        names.clear();
        // Removes the copies of the trial before, which would otherwise still be found first and
        // spoil this one as well.
        fs::remove_all(folder);
        WriteFile("GameOption.ini", "[Common]\nversion=1\n");
        // Done outside the trial, so the names of the damaged files are known to the message below
        // even if the trial fails.
        DamageSome();
        const std::string& name = matches[damage.Below(matches.size())];
        const std::string result = EndTrial(StartTrial(60, [&] {
            const long before = UsedMegabytes();
            Play(name);
            // Damaged sizes and counts may not make the server claim huge memory: the peak may
            // grow by less than 800 megabytes.
            EXPECT_LT(UsedMegabytes(), before + 800);
            // With another key than theirs, it is the tables that can't be read.
            if (!isPlayed && names[0] != "Setting.ini") EXPECT_TRUE(IsBlamed()) << testing::PrintToString(errors);
        }));
        EXPECT_EQ(result, "") << "DAMAGE_SEED=" << seed + i << " in a match of " << name << " with "
                              << testing::PrintToString(names);
    }
}
INSTANTIATE_TEST_SUITE_P(Kinds, DamagedFiles,
                         testing::Values(FileKind::Table, FileKind::HostTable, FileKind::Script, FileKind::Navigation,
                                         FileKind::Level, FileKind::Options, FileKind::Others),
                         NameOfKind);

}  // namespace
