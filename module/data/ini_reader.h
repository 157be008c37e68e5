// Settings as text: keys with values, in sections.
//
//     [Common]
//     version = 3          # a comment
//     motto = "  in quotes blanks and # stay  "
//
// Letter case doesn't matter in the names of sections and keys. The first value of a key counts.
#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>

class CIniReader {
public:
    static CIniReader& GetInstance();  ///< holds the game options

    /// Each entry is shown on the standard output, unless the text holds keys that nobody else may know.
    enum class Echo { On, Off };

    bool Load(std::string_view path, Echo echo = Echo::On);  ///< false for a file that is missing or empty
    void Parse(std::string_view text, Echo echo = Echo::On);
    void Clear() { *this = {}; }
    /// By line, what counts for nothing: once everything was asked for that has a meaning.
    std::map<int, std::string> FindMistakes() const;

    // A key that is missing or has no value gives the default, an empty text or an empty list.

    std::string GetString(std::string_view section, std::string_view key) const;
    int GetInt(std::string_view section, std::string_view key, int otherwise = 0) const;
    bool GetBool(std::string_view section, std::string_view key, bool otherwise = false) const;
    double GetFloat(std::string_view section, std::string_view key, double otherwise = 0) const;
    /// The numbers between commas, as many as there is room for. They answer how many; a comma at the end makes one
    /// more.
    int GetIntList(std::string_view section, std::string_view key, std::span<int> out) const;
    int GetFloatList(std::string_view section, std::string_view key, std::span<float> out) const;

private:
    struct Value {
        std::string text;
        int line = 0;
        mutable bool isKnown = false, isNoNumber = false;  ///< as those found who asked for it
    };
    struct Section {
        std::string name;
        int line = 0;
        mutable bool isKnown = false;
        std::map<std::string, Value> values;
    };

    const Value* Find(std::string_view section, std::string_view key) const;  ///< null also for an empty one
    const Value* FindNumber(std::string_view section, std::string_view key) const;

    std::map<std::string, Section> m_Sections;
    std::map<int, std::string> m_BadLines;
};
