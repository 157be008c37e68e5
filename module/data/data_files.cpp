// Readers that take their files from the engine.

#include "data/ini_reader.h"
#include "data/lta.h"
#include "data/packed_text.h"
#include "shell/globals.h"

namespace {

std::string ReadAll(DataStream& stream) {
    std::string bytes(stream.Length(), '\0');
    bytes.resize(stream.Read(bytes.data(), bytes.size()));
    return bytes;
}

PackKey GetTableKey() {
    CIniReader settings;
    settings.Load(".\\Setting.ini");
    return ParsePackKey(settings.GetString("GameMgmt", "TableKey"));
}

}  // namespace

bool CIniReader::Load(std::string_view path) {
    Clear();
    const std::unique_ptr<DataStream> stream = g_pServer->OpenDataFile(path);
    if (!stream) return false;
    const std::string text = ReadAll(*stream);
    Parse(text);
    return !text.empty();
}

bool ParseLTAStream(DataStream& stream, bool packed, CLTADocument& out) {
    std::string text = ReadAll(stream);
    if (packed) {
        std::optional<std::string> unpacked = UnpackText(std::as_bytes(std::span(text)), GetTableKey());
        if (!unpacked) return false;
        text = std::move(*unpacked);
    }
    return ParseLTAText(text, out);
}
