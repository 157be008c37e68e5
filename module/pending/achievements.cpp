/*
 * Weak defaults for a character without achievements: what is added or set is dropped, and lookups
 * find nothing.
 */
#include "character/achievements.h"

[[gnu::weak]] void CCharAchieve::AddAchieve(const Achievement& achievement) {}
[[gnu::weak]] void CCharAchieve::SetFlag(int key, bool on) {}
[[gnu::weak]] bool CCharAchieve::GetFlag(int key) const { return false; }
[[gnu::weak]] bool CCharAchieve::HasValue(int key) const { return false; }
// The entry isn't written, so it may be read only after true.
[[gnu::weak]] bool CCharAchieve::GetAchieve(int key, AchieveEntry& out) const { return false; }
[[gnu::weak]] std::int32_t CCharAchieve::GetParam(int key) const { return -1; }
[[gnu::weak]] float CCharAchieve::GetValue(int key) const { return 0; }
[[gnu::weak]] void CCharAchieve::ResetRoundFlags() {}
[[gnu::weak]] void CCharAchieve::Clear() {}

// No bonus applies: a base of 250 stays 250.
[[gnu::weak]] float ApplyStatBonusByType(const CCharAchieve& achieve, int key, float base) { return base; }
