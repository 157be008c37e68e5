/*
 * Keeps one entry for each achievement key and answers what it is worth. AddAchieve fills the map,
 * SetFlag switches entries as events happen, and ResetRoundFlags switches off those that events
 * control. The getters read a copy through GetAchieve, so a missing key gives a neutral answer and
 * reading never adds an entry.
 */
#include "character/achievements.h"

#include "shell/room_info.h"

#include <algorithm>

namespace {

// Each switch-on of these keys uses up one of m_nCount; the rest are unlimited.
constexpr int kCountedKeys[] = {kAchieveHeadKill, kAchieveStreak, kAchieveGrenadeKill};

bool IsCounted(int key) { return std::ranges::find(kCountedKeys, key) != std::end(kCountedKeys); }
bool IsSwitchedByEvents(int key) { return key == kAchieveNanoPick || IsCounted(key); }

}  // namespace

void CCharAchieve::AddAchieve(const Achievement& achievement) {
    const int key = achievement.nType;
    // A second achievement with the same key replaces the first, its count included. Keys that no
    // event switches are active from here on.
    m_Entries[key] = {.m_nMainCode = achievement.nMainCode,
                      .m_nLevel = achievement.nLevel,
                      .m_nValue = achievement.nValue,
                      .m_bActive = !IsSwitchedByEvents(key),
                      .m_bUnlimited = !IsCounted(key),
                      .m_nCount = achievement.nLimitCount};
}

void CCharAchieve::SetFlag(int key, bool on) {
    const auto found = m_Entries.find(key);
    if (found == m_Entries.end()) return;
    AchieveEntry& entry = found->second;
    // The count is checked before it is lowered, so the last use still works: with 1 left the
    // entry goes on and 0 remain. Switching on an entry that is on already costs another use.
    entry.m_bActive = on && (entry.m_bUnlimited || entry.m_nCount > 0);
    if (entry.m_bActive && !entry.m_bUnlimited) --entry.m_nCount;
}

bool CCharAchieve::GetFlag(int key) const {
    AchieveEntry entry;
    return GetAchieve(key, entry) && entry.m_bActive;
}

bool CCharAchieve::HasValue(int key) const {
    AchieveEntry entry;
    return GetAchieve(key, entry) && entry.m_nValue > 0;
}

bool CCharAchieve::GetAchieve(int key, AchieveEntry& out) const {
    const auto found = m_Entries.find(key);
    if (found == m_Entries.end()) return false;
    out = found->second;
    return true;
}

std::int32_t CCharAchieve::GetParam(int key) const {
    AchieveEntry entry;
    return GetAchieve(key, entry) ? entry.m_nLevel : -1;
}

float CCharAchieve::GetValue(int key) const {
    AchieveEntry entry;
    return GetAchieve(key, entry) ? static_cast<float>(entry.m_nValue) : 0;
}

void CCharAchieve::ResetRoundFlags() {
    SetFlag(kAchieveNanoPick, false);
    for (const int key : kCountedKeys) SetFlag(key, false);
}

void CCharAchieve::Clear() { m_Entries.clear(); }

float ApplyStatBonusByType(const CCharAchieve& achieve, int key, float base) {
    const float value = achieve.GetValue(key);
    switch (key) {
        // The scales differ by key. A value of 500 takes 0.5 off a bomb time of 5, leaving 4.5.
        case kAchieveBombTime: return base - value * 0.001f;
        // Ten-thousandths of the base: a value of 1000 makes 9 out of 10.
        case kAchieveRespawnTime: return base * (1 - value * 0.0001f);
        case kAchieveSkillTime:
        case 9:
        case 10:
        case 11:
        case 15:
        case kAchieveBoost:
        case kAchieveShipyardBoss:
        case kAchieveBattleShipBoss: return base * (1 + value * 0.0001f);
        // Percent of the base: a value of 20 makes 60 out of 50.
        case kAchieveWeaponChance: return base + value * base * 0.01f;
        case kAchieveCoolTime:
        case kAchieveLessDoubt: return value;
        case kAchieveAttack: return value * 0.01f;
        default: return base;
    }
}
