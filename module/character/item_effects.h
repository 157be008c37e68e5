// Numbers by which the effects of a player's items are looked up.
#pragma once

#include <cstdint>

inline constexpr int kAnyWeaponClass = 13;
inline constexpr int kShotEffect = 19;      ///< may act at each hit
inline constexpr int kNanoRounds = 42;      ///< more rounds where there are mutants
inline constexpr int kItemWeaponCode = 46;  ///< of the items that feed the two item weapons
inline constexpr int kAIRounds = 51;        ///< more rounds against monsters
inline constexpr int kMonsterDrops = 62;    ///< killed monsters drop something
