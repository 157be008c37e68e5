/*
 * Provides weak defaults for the data layer: AI creation records, game options, ini values and
 * searches in host tables. Ini getters hand back the caller's fallback or an empty string, row
 * searches return an empty HostRow, and memory requests return an empty span. Callers therefore
 * have to check a row or pointer before reading through it.
 */
#include "data/ai_create_data.h"
#include "data/game_option.h"
#include "data/ini_reader.h"
#include "data/table_memory.h"
#include "data/table_searches.h"

// Reports success although Get returns null for every id, so a true result does not promise that a
// record exists.
[[gnu::weak]] bool AICreateDataManager::Load() { return true; }
[[gnu::weak]] void AICreateDataManager::Clear() {}
[[gnu::weak]] const AICreateData* AICreateDataManager::Get(int) const { return nullptr; }
[[gnu::weak]] bool FillAIModelCreateData(AICreateData&, int) { return false; }
// The answer is 11 for every argument.
[[gnu::weak]] int MapKindCode(int) { return 11; }

[[gnu::weak]] CGameOption& CGameOption::Instance() {
    static CGameOption object;
    return object;
}
// False here does not stop GetPingInterval from answering 5000.
[[gnu::weak]] bool CGameOption::Load() { return false; }
[[gnu::weak]] int CGameOption::GetPingInterval() const { return 5000; }

[[gnu::weak]] CIniReader& CIniReader::Instance() {
    static CIniReader object;
    return object;
}
[[gnu::weak]] bool CIniReader::Load(std::string_view) { return false; }
[[gnu::weak]] void CIniReader::Clear() {}
[[gnu::weak]] std::string CIniReader::GetString(std::string_view, std::string_view) const { return {}; }
// A missing value and a present one look alike to the caller: GetInt with a fallback of 7 returns
// 7.
[[gnu::weak]] int CIniReader::GetInt(std::string_view, std::string_view, int otherwise) const { return otherwise; }
[[gnu::weak]] bool CIniReader::GetBool(std::string_view, std::string_view, bool otherwise) const { return otherwise; }
[[gnu::weak]] double CIniReader::GetFloat(std::string_view, std::string_view, double otherwise) const {
    return otherwise;
}
// The count of 0 tells the caller that no element of the span was written.
[[gnu::weak]] int CIniReader::GetIntList(std::string_view, std::string_view, std::span<int>) const { return 0; }
[[gnu::weak]] int CIniReader::GetFloatList(std::string_view, std::string_view, std::span<float>) const { return 0; }

[[gnu::weak]] void ClearAllTables() {}
[[gnu::weak]] std::span<const std::byte> GetTableMemory(int) { return {}; }

[[gnu::weak]] HostRow FindRowMatch(const HostTable*, int, int, int, int, int, int) { return {}; }
[[gnu::weak]] HostRow FindRowByKey2(const HostTable*, int, int) { return {}; }
[[gnu::weak]] HostRow FindRowInRange(const HostTable*, int, int) { return {}; }
[[gnu::weak]] HostRow FindRowCovering(const HostTable*, int) { return {}; }
[[gnu::weak]] HostRow FindRowByMask(const HostTable*, std::uint32_t, std::uint32_t) { return {}; }
[[gnu::weak]] HostRow GetRowAtIfKeys(const HostTable*, int, int, int) { return {}; }
[[gnu::weak]] HostRow FindBotPathPoint(const HostTable*, int, int, int) { return {}; }
// The result -1 means no replacement, which agrees with IsReplacement and is the value
// CPlayerObj::OwnsWeaponItem compares against.
[[gnu::weak]] int FindReplacement(const HostTable*, int) { return -1; }
[[gnu::weak]] bool IsReplacement(const HostTable*, int) { return false; }
// Copies the fallback into a new string, so the result stays valid after the viewed text is gone.
[[gnu::weak]] std::string FindNamedString(const HostTable*, int, std::string_view otherwise) {
    return std::string(otherwise);
}
// Both references keep their incoming values, so the row changes nothing.
[[gnu::weak]] void ApplyRowModifier(HostRow, bool, int&, int&) {}
[[gnu::weak]] int StageRowKey(int, int) { return 101; }
