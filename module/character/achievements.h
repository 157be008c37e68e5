// Achievements that a user has brought into the match. Each changes a quantity of the game by its value, and some are
// switched on and off by events.
#pragma once

#include <cstdint>
#include <map>

struct Achievement;

/// Keys of achievements, as far as the code asks for them.
enum AchievementKey : int {
    kAchieveBombTime = 1,     ///< shorter, for planting and defusing
    kAchieveRespawnTime = 2,  ///< shorter
    kAchieveNanoPick = 3,     ///< the chance to be a round's first mutant
    kAchieveSkillTime = 4,
    kAchieveSpray = 5,
    kAchieveHeadKill = 6,
    kAchieveStreak = 7,
    kAchieveGrenadeKill = 8,
    kAchieveWeaponChance = 12,  ///< in matches against monsters
    kAchieveCoolTime = 13,      ///< shorter, of tech cards
    kAchieveAttack = 14,        ///< in the Wave modes
    kAchieveBoost = 16,
    kAchieveLessDoubt = 17,     ///< of a spy
    kAchieveShipyardBoss = 18,  ///< damage to it
    kAchieveHarderCards = 19,   ///< of a commander in the kings mode
    kAchieveBattleShipBoss = 20,
};

struct AchieveEntry {
    std::int32_t m_nMainCode = 0;
    std::int32_t m_nLevel = 0;
    std::int32_t m_nValue = 0;
    bool m_bActive = false;
    bool m_bUnlimited = false;  ///< switching it on uses up nothing
    std::int32_t m_nCount = 0;  ///< how often it can still be switched on
};

class CCharAchieve {
public:
    void AddAchieve(const Achievement& achievement);  ///< its type is the key
    void SetFlag(int key, bool on);
    bool GetFlag(int key) const;
    bool HasValue(int key) const;  ///< there, with a value above 0
    /// False, and `out` stays as it is, when there is none.
    bool GetAchieve(int key, AchieveEntry& out) const;
    std::int32_t GetParam(int key) const;  ///< its level, -1 without one
    float GetValue(int key) const;         ///< 0 without one
    void ResetRoundFlags();                ///< at each round start: those that events switch are off
    void Clear();

private:
    std::map<int, AchieveEntry> m_Entries;
};

/// The base as the achievement of that key changes it, whether it is switched on or not. kAchieveCoolTime,
/// kAchieveAttack and kAchieveLessDoubt answer the value itself, so 0 without one; an unknown key changes nothing.
float ApplyStatBonusByType(const CCharAchieve& achieve, int key, float base);
