// Readers that take their files from the engine.

#include "data/ini_reader.h"
#include "data/lta.h"
#include "data/packed_text.h"
#include "shell/byte_reader.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

// Reads the settings file again at each call, so a changed key counts from the next packed file
// on.
PackKey GetTableKey() {
    CIniReader settings;
    settings.Load(".\\Setting.ini", CIniReader::Echo::Off);
    return ParsePackKey(settings.GetString("GameMgmt", "TableKey"));
}

}  // namespace

bool CIniReader::Load(std::string_view path, Echo echo) {
    // Comes before the opening, so a failed load leaves no old settings behind.
    Clear();
    const std::unique_ptr<DataStream> stream = g_pServer->OpenDataFile(path);
    if (!stream) return false;
    const std::string text = ReadWhole<std::string>(*stream);
    Parse(text, echo);
    // An empty file counts as a failure, like a missing one.
    return !text.empty();
}

bool ParseLTAStream(DataStream& stream, bool packed, CLTADocument& out) {
    std::string text = ReadWhole<std::string>(stream);
    bool isWhole = !packed;
    if (packed) {
        std::optional<std::string> unpacked = UnpackText(std::as_bytes(std::span(text)), GetTableKey(), &isWhole);
        if (!unpacked) return false;
        text = std::move(*unpacked);
    }
    if (!ParseLTAText(text, out)) return false;
    if (!isWhole) out.Complain(static_cast<int>(std::ranges::count(text, '\n')) + 1, "the file is cut off here");
    return true;
}
