/*
 * Reads the log texts from a definition file, turns them from UTF-16 into UTF-8 and puts them into
 * shared blocks, one for each text and one for their count. InitLogger tries Attach first, which
 * uses the blocks it finds or else publishes them; if that fails, Load keeps a private copy in
 * this process. The count is written last and read first, so whoever sees a count other than 0
 * knows that the texts were written before it. The names in m_SharedBlocks are what Term has to
 * release.
 */
#include "shell/shared_log.h"

#include "script/script_host.h"
#include "shell/byte_reader.h"
#include "shell/globals.h"
#include "shell/log.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <span>

namespace {

constexpr const char* kDefinitionFile = "./rez/NationMsz/MSG_DEFINE_ServerApp_Log.msz";
constexpr const char* kCountBlock = "App_LogDataSize";  ///< begins with the number of texts, 0 until all are there
constexpr std::size_t kBlockSize = 512;
constexpr std::size_t kMaxText = kBlockSize - 1;

std::string TextBlock(std::size_t number) { return "App_LogData-" + std::to_string(number); }

std::atomic_ref<std::uint32_t> CountOf(std::span<std::byte> block) {
    // The block must hold at least four bytes, aligned for a 32-bit integer, so callers test it
    // for being empty first.
    return std::atomic_ref(*reinterpret_cast<std::uint32_t*>(block.data()));
}

void AppendUtf8(std::string& text, char32_t letter) {
    if (letter < 0x80) {
        text += static_cast<char>(letter);
        return;
    }
    // U+20AC takes two following bytes: the lead is 0xE0 | 2, then come 0x82 and 0xAC with six
    // bits each.
    const int following = letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    constexpr int kLead[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(kLead[following] | letter >> 6 * following);
    for (int i = following - 1; i >= 0; --i) text += static_cast<char>(0x80 | (letter >> 6 * i & 0x3F));
}

/// Letters that don't fit any more are left out, and so is everything from the first zero on.
std::string ToUtf8(std::u16string_view units) {
    constexpr char32_t kNoLetter = 0xFFFD;
    std::string text;
    units = units.substr(0, units.find(u'\0'));
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t letter = units[i];
        // 0xD83D 0xDE00 is a pair and gives 0x10000 + 0xF400 + 0x200 = 0x1F600; a half without its
        // partner becomes U+FFFD.
        const bool isPair = letter >> 10 == 0x36 && i + 1 < units.size() && units[i + 1] >> 10 == 0x37;
        if (isPair)
            letter = 0x10000 + ((letter & 0x3FF) << 10) + (units[++i] & 0x3FF);
        else if (letter >> 11 == 0x1B)
            letter = kNoLetter;
        const std::size_t length = text.size();
        AppendUtf8(text, letter);
        // With 510 bytes there, a letter of three would make 513, so it is taken back whole rather
        // than cut.
        if (text.size() <= kMaxText) continue;
        text.resize(length);
        break;
    }
    return text;
}

void PutLineBreaks(std::string& text) {
    // Both forms are two characters long, so the text stays within kMaxText.
    for (std::size_t i = 0; (i = text.find("\\n", i)) != text.npos; i += 2) text.replace(i, 2, "\r\n");
}

}  // namespace

bool FindXlsMsg::Load(std::string_view file) {
    const std::unique_ptr<DataStream> stream = g_pServer->OpenDataFile(file);
    std::uint32_t header[2];  // number of records, and the length of all
    if (!stream || stream->Read(header, sizeof header) != sizeof header) return false;
    // The stream's own length caps the size, so a wrong header can't ask for more memory than the
    // file has bytes.
    std::vector<std::byte> records(std::min<std::size_t>(header[1], stream->Length() - sizeof header));
    records.resize(stream->Read(records.data(), records.size()));

    ByteReader reader(records);
    std::int64_t key;
    std::uint32_t length;
    for (std::uint32_t i = 0; i < header[0]; ++i) {
        // A record cut short ends the loop, but the texts read so far stay and Load still
        // succeeds.
        if (!reader.Read(key) || !reader.Read(length) || length > reader.Rest() / sizeof(char16_t)) break;
        std::u16string units(length, u'\0');
        for (char16_t& unit : units) reader.Read(unit);
        std::string& text = m_Texts[key] = ToUtf8(units);
        PutLineBreaks(text);
    }
    return true;
}

std::string_view FindXlsMsg::Get(std::int64_t key) const {
    const auto text = m_Texts.find(key);
    return text != m_Texts.end() ? std::string_view(text->second) : std::string_view();
}

LogMsgTable& LogMsgTable::GetInstance() {
    static LogMsgTable table;
    return table;
}

bool LogMsgTable::Fail(LogTextError error) {
    Term();  // a part of the texts is of no use, and each may cost the server an open file
    // Term resets the error with the rest, so it is stored only afterwards.
    m_nError = error;
    return false;
}

bool LogMsgTable::Load() { return m_Texts.Load(kDefinitionFile) || Fail(LogTextError::NoFile); }

// Servers that start together may all publish: they write the same, and nobody waits for one that has died over it.
bool LogMsgTable::Publish() {
    FindXlsMsg texts;
    if (!texts.Load(kDefinitionFile)) return Fail(LogTextError::NoFile);
    const auto create = [this](const std::string& name) {
        m_SharedBlocks.push_back(name);
        return g_pServer->CreateSharedBlock(name, kBlockSize);
    };
    const std::span<std::byte> count = create(kCountBlock);
    if (count.empty()) return Fail(LogTextError::NoMemory);
    // Blocks are numbered like the keys, from 0 to the count less one, so the keys must run
    // without gaps.
    for (std::size_t i = 0; i < texts.GetCount(); ++i) {
        const std::span<std::byte> block = create(TextBlock(i));
        if (block.empty()) return Fail(LogTextError::NoMemory);
        std::array<char, kBlockSize> image{};
        // At most 511 bytes are copied, so the image ends with at least one zero.
        std::ranges::copy(texts.Get(static_cast<std::int64_t>(i)), image.begin());
        std::memcpy(block.data(), image.data(), image.size());
    }
    CountOf(count) = static_cast<std::uint32_t>(texts.GetCount());
    return true;
}

bool LogMsgTable::Attach() {
    const auto find = [this](const std::string& name) {
        const std::span<std::byte> block = g_pServer->FindSharedBlock(name);
        if (!block.empty()) m_SharedBlocks.push_back(name);
        return block;
    };
    const std::span<std::byte> count = find(kCountBlock);
    const std::uint32_t texts = count.empty() ? 0 : CountOf(count).load();
    if (texts == 0) return Publish();
    for (std::uint32_t i = 0; i < texts; ++i)
        if (find(TextBlock(i)).empty()) return Publish();  // the publisher is just ending
    return true;
}

void LogMsgTable::Term() {
    for (const std::string& name : m_SharedBlocks) g_pServer->ReleaseSharedBlock(name);
    *this = {};
}

bool InitLogger() {
    LogMsgTable& table = LogMsgTable::GetInstance();
    if (!table.Attach()) {
        PrintLog(PrintLevel::Error, "Logger Object::Init Failed : ErrCode[%d]", table.GetError());
        // Sharing may have failed for want of memory; then the texts can still be loaded for this
        // process alone.
        if (!table.Load()) {
            PrintLog(PrintLevel::Error, "Log Msz File Load Failed. match_module.so");
            return false;
        }
    }
    ReleaseScriptVM();
    return true;
}

void TermLogger() { LogMsgTable::GetInstance().Term(); }
