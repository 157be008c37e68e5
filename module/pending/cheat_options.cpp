/*
 * Weak defaults for the cheat check options, with no option source behind them. Load reports
 * success, and the getters that take a key give back the caller's fallback or an empty value. The
 * filters answer false, and the two CItemAbuseOption lookups return -1 for each argument.
 */
#include "cheat/options.h"

[[gnu::weak]] bool ICheckHack::Load() { return true; }
[[gnu::weak]] bool ICheckHack::IsKickoutFiltered(int) const { return false; }
// The same 100 points for each argument, not 0.
[[gnu::weak]] int ICheckHack::GetKickPoint(int) const { return 100; }
[[gnu::weak]] int ICheckHack::GetInt(const char*, int fallback) const { return fallback; }
[[gnu::weak]] bool ICheckHack::GetBool(const char*, bool fallback) const { return fallback; }
[[gnu::weak]] float ICheckHack::GetFloat(const char*, float fallback) const { return fallback; }
[[gnu::weak]] std::string ICheckHack::GetString(const char*) const { return {}; }
// The size argument does not pad the result: the vector is empty, so check its size before
// indexing.
[[gnu::weak]] std::vector<int> ICheckHack::GetIntArray(const char*, std::size_t) const { return {}; }
[[gnu::weak]] std::vector<float> ICheckHack::GetFloatArray(const char*, std::size_t) const { return {}; }
// The fallback is in seconds, so 0.5 gives 500. Conversion to an unsigned integer cuts off
// fractions, and the fallback must not be negative.
[[gnu::weak]] std::uint32_t ICheckHack::GetMilliseconds(const char*, float fallback) const { return fallback * 1000; }
[[gnu::weak]] std::vector<int> ICheckHack::GetGameTypes(const char*, const char*) const { return {}; }
[[gnu::weak]] std::vector<int> ICheckHack::GetMaps(const char*, const char*) const { return {}; }
[[gnu::weak]] std::map<int, int> ICheckHack::GetPairs(const char*, const char*) const { return {}; }
[[gnu::weak]] bool CFullbag::IsSkipMatchType(int) const { return false; }
[[gnu::weak]] bool CHackMgrOption::IsSkipMatchType(int) const { return false; }
[[gnu::weak]] bool CEarthHackOption::IsPassMap(int) const { return false; }
[[gnu::weak]] int CItemAbuseOption::GetCashWeapon(int) const { return -1; }
[[gnu::weak]] int CItemAbuseOption::GetNanoCharacter(int) const { return -1; }
[[gnu::weak]] bool CEditHackOption::IsFuncItemTarget(int) const { return false; }
