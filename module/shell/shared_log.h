// The server application's log texts. The servers of a machine share them: the first one publishes them, and every
// server keeps what is published alive for as long as it runs.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// The texts of a definition file by their keys.
class FindXlsMsg {
public:
    bool Load(std::string_view file);
    std::string_view Get(std::int64_t key) const;  ///< empty for an unknown key
    std::size_t GetCount() const { return m_Texts.size(); }

private:
    std::map<std::int64_t, std::string> m_Texts;
};

/// Why no texts are to be had, as the log shows it.
enum class LogTextError { None = 0, NoFile = 1, NoMemory = 2 };

class LogMsgTable {
public:
    static LogMsgTable& GetInstance();

    bool Publish();  ///< loads the file and shares its texts
    bool Attach();   ///< takes what another server shares, else publishes
    bool Load();     ///< for this process alone
    void Term();

    LogTextError GetError() const { return m_nError; }

private:
    bool Fail(LogTextError error);

    FindXlsMsg m_Texts;  ///< empty while they are shared
    std::vector<std::string> m_SharedBlocks;
    LogTextError m_nError = LogTextError::None;
};
