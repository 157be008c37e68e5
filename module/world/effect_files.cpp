// The names of effects in the clients' effect files. These are text or binary, with the same values in the same order:
// some of the file's own, then for each effect its name and four numbers.
#include "shell/choices.h"
#include "world/object_property.h"
#include "world/special_fx.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace {

class EffectFile {
public:
    explicit EffectFile(const std::filesystem::path& path) : m_File(path, std::ios::binary) {
        std::string start(kTextStart.size(), '\0');
        m_File.read(start.data(), static_cast<std::streamsize>(start.size()));
        const char* const textStart[] = {kTextStart.data()};
        m_bText = FindChoice(textStart, start) == 0;
        m_File.clear();
        m_File.seekg(0);
    }

    /// False for a file that ends too early.
    bool ReadNames(std::vector<std::string>& names) {
        if (ReadNumber() == 0) return IsGood();
        ReadText();
        SkipNumbers(2);
        const bool hasEffects = ReadNumber() != 0;
        SkipNumbers(1);
        for (std::uint32_t left = hasEffects ? ReadNumber() : 0; left > 0 && IsGood(); --left) {
            std::string name = ReadText();
            if (!IsGood()) break;
            names.push_back(name.size() <= kNameLength ? std::move(name) : "<error> - FxName too long!");
            SkipNumbers(4);
        }
        return IsGood();
    }

private:
    static constexpr std::string_view kTextStart = "Siblings:";

    bool IsGood() const { return static_cast<bool>(m_File); }

    /// In a text file every value stands behind a word.
    std::uint32_t ReadNumber() {
        std::uint32_t number = 0;
        if (m_bText) {
            std::string word;
            std::int64_t value = 0;
            m_File >> word >> value;
            number = static_cast<std::uint32_t>(value);
        } else {
            m_File.read(reinterpret_cast<char*>(&number), sizeof number);
        }
        return number;
    }
    void SkipNumbers(int count) {
        for (; count > 0; --count) ReadNumber();
    }
    std::string ReadText() {
        std::string text;
        if (m_bText) {
            m_File >> text;
            m_File.get();
            std::getline(m_File, text);
            if (text.ends_with('\r')) text.pop_back();
        } else {
            // Its end may come sooner than it says.
            for (std::uint32_t left = ReadNumber(); left > 0 && IsGood(); --left)
                text.push_back(static_cast<char>(m_File.get()));
        }
        return text;
    }

    std::ifstream m_File;
    bool m_bText = false;
};

std::vector<std::filesystem::path> FindEffectFiles(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error))
        if (entry.path().extension() == ".fcf") files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

}  // namespace

bool ListClientEffects(std::string_view resourcePath, std::vector<std::string>& names) {
    const std::vector<std::filesystem::path> files = FindEffectFiles(std::filesystem::path(resourcePath) / "ClientFX");
    if (files.empty()) names.emplace_back("<error> - Couldn't locate a .fcf!");
    return std::ranges::all_of(files, [&](const auto& path) { return EffectFile(path).ReadNames(names); });
}
