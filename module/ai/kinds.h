// Kinds of monsters (GetAIKind) with rules of their own. From 224 on they are rows of host table 22, too.
#pragma once

constexpr bool ChangesZoneAtRandom(int kind) { return kind == 73 || kind == 74 || kind == 112; }
constexpr bool IsHighFlyer(int kind) { return kind == 84 || kind == 85 || kind == 113; }
constexpr bool IsGiant(int kind) { return kind == 98 || kind == 114; }

inline constexpr int kUselessKind = 26;        ///< has nothing to do in the boss's level, and ends there
inline constexpr int kCrashingKind = 35;       ///< its hits shake the victim's view
inline constexpr int kLeavesOthersKind = 59;   ///< a boss without whom the others live on
inline constexpr int kReturningBossKind = 84;  ///< shows that it is back
inline constexpr int kFireproofKind = 89;      ///< only the strongest hit can hurt it
inline constexpr int kSpecialKind = 127;       ///< holds a player, whom the others can free
inline constexpr int kKeepsItsTargetKind = 149;
inline constexpr int kLowFlyerKind = 151;
inline constexpr int kCombinesByItselfKind = 153;
inline constexpr int kGeckoKind = 224;
inline constexpr int kBatteryBotKind = 231;
inline constexpr int kPenguinKind = 234;  ///< of the tower's bonus stage: a peaceful one
inline constexpr int kSkullTrooperKind = 246;
inline constexpr int kLongbillKind = 247;
inline constexpr int kHollowSkelKind = 248;
inline constexpr int kUranusKind = 249;
