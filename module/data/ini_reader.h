// Reads a text file of sections and keys. Letter case doesn't matter in their names.
#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>

class CIniReader {
public:
    static CIniReader& Instance();

    bool Load(std::string_view path);
    void Clear();

    // A key that is missing gives the default, an empty text or an empty list.
    std::string GetString(std::string_view section, std::string_view key) const;
    int GetInt(std::string_view section, std::string_view key, int otherwise = 0) const;
    bool GetBool(std::string_view section, std::string_view key, bool otherwise = false) const;
    double GetFloat(std::string_view section, std::string_view key, double otherwise = 0) const;
    /// The values between commas, as many as there is room for; answers how many.
    int GetIntList(std::string_view section, std::string_view key, std::span<int> out) const;
    int GetFloatList(std::string_view section, std::string_view key, std::span<float> out) const;

private:
    std::map<std::string, std::map<std::string, std::string>> m_Sections;
};
