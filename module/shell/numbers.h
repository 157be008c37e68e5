// Numbers that everybody uses: whole numbers out of floats, player slots, game types and kinds of maps.
#ifndef SHELL_NUMBERS_H
#define SHELL_NUMBERS_H

#include <cstdint>
#include <limits>

inline constexpr std::uint8_t kNoPlayer = 255;
inline constexpr std::uint8_t kNoTeam = 255;
inline constexpr std::uint16_t kNoWeapon = 65535;  ///< neither a weapon's id nor the handle of one
inline constexpr int kMaxPlayers = 16;
constexpr bool IsSlot(int slot) { return slot >= 0 && slot < kMaxPlayers; }

/// The one way from a float to a whole number: cuts toward zero. What doesn't fit, and what is no number, gives
/// 0x80000000. A product that is to be cut is formed in double.
constexpr std::int32_t TruncateToInt32(double value) {
    return value > -2147483649.0 && value < 2147483648.0 ? static_cast<std::int32_t>(value)
                                                         : std::numeric_limits<std::int32_t>::min();
}

// The low bits of the same: what doesn't fit into 32 bits gives 0.
constexpr std::int16_t TruncateToInt16(double value) { return static_cast<std::int16_t>(TruncateToInt32(value)); }
constexpr std::uint16_t TruncateToUInt16(double value) { return static_cast<std::uint16_t>(TruncateToInt32(value)); }
constexpr std::uint8_t TruncateToUInt8(double value) { return static_cast<std::uint8_t>(TruncateToInt32(value)); }

/// What is played in a room (`RoomInfo::nGameType`).
enum GameType : int {
    kGameTypeOfMap = 0,  ///< in a request: whatever the map is made for
    kGameTypeTeamMatch = 1,
    kGameTypeTeamDeathMatch = 2,
    kGameTypeGhostMatch = 3,
    kGameTypeDeathMatch = 4,
    kGameTypeNano = 5,
    kGameTypeLimitedWeapons = 6,
    kGameTypeOneWay = 7,
    kGameTypeMoneyMatch = 8,
    kGameTypeEscape = 9,
    kGameTypeTutorial = 10,
    kGameTypeAI = 11,
    kGameTypeNano3 = 12,
    kGameTypeWeaponTraining = 13,
    kGameTypeZeda4Expansion = 14,
    kGameTypeWave = 15,
    kGameTypeGhostElimination = 16,
    kGameTypeGhostInjection = 17,
    kGameTypeZeda4 = 18,
    kGameTypeVazu6 = 19,
    kGameTypeSuperSoldierTD = 20,
    kGameTypeLightTeamMatch = 21,
    kGameTypeSpy = 22,
    kGameTypeCaptainMatch = 23,
    kGameTypeAI2 = 24,  ///< defence maps
    kGameTypeSuperSoldierTM = 25,
    kGameTypeBotDeathMatch = 26,
    kGameTypeSheep = 27,
    kGameTypeBotMixedMatch = 28,
    kGameTypeKings = 29,
    kGameTypeTagging = 30,
    kGameTypeAI3 = 31,  ///< tower and canyon
    kGameTypeBotTeamMatch = 32,
    kGameTypeCoin = 33,
    kGameTypeBigHead = 34,
    kGameTypeEscapeTeamMatch = 35,
    kGameTypeWeaponMaster = 36,
    kGameTypeNanoSpecial = 101,
};

template <class... Types>
constexpr bool IsOneOf(int type, Types... types) {
    return ((type == static_cast<int>(types)) || ...);
}

// Groups of game types that share rules. A group that only one place needs is an IsOneOf there.

/// Players together against monsters: 11, 24, 31.
constexpr bool IsAIGameType(int type) { return IsOneOf(type, kGameTypeAI, kGameTypeAI2, kGameTypeAI3); }

/// The Wave modes: 15, 20, 25.
constexpr bool IsWaveGameType(int type) {
    return IsOneOf(type, kGameTypeWave, kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM);
}

/// Chosen players become mutants: 5, 12, 14, 18, 101.
constexpr bool IsTransformationGameType(int type) {
    return IsOneOf(type, kGameTypeNano, kGameTypeNano3, kGameTypeZeda4Expansion, kGameTypeZeda4, kGameTypeNanoSpecial);
}

/// The same, and 19, where the rule makes them.
constexpr bool HasMutants(int type) { return IsTransformationGameType(type) || type == kGameTypeVazu6; }

/// Transformation with heroes: 14, 18.
constexpr bool IsZeda4GameType(int type) { return IsOneOf(type, kGameTypeZeda4Expansion, kGameTypeZeda4); }

/// The ghost matches with changing sides: 16, 17. The old one, 3, shares only some of their rules.
constexpr bool IsGhostGameType(int type) { return IsOneOf(type, kGameTypeGhostElimination, kGameTypeGhostInjection); }

/// Bots that fight each for itself, in one round of many lives: 26, 28.
constexpr bool IsSoloBotGameType(int type) { return IsOneOf(type, kGameTypeBotDeathMatch, kGameTypeBotMixedMatch); }

/// Bots that the server drives: the same, and 32, where they have squads.
constexpr bool IsBotGameType(int type) { return IsSoloBotGameType(type) || type == kGameTypeBotTeamMatch; }

/// Every player is a team of his own until the rule says something else: 4, 5, 12, 14, 18, 19, 27, 29, 33, 36, 101.
/// There the room's team value is the slot number.
constexpr bool IsSlotTeamGameType(int type) {
    return HasMutants(type) ||
           IsOneOf(type, kGameTypeDeathMatch, kGameTypeSheep, kGameTypeKings, kGameTypeCoin, kGameTypeWeaponMaster);
}

/// Levels with special zones of gravity and movement: 1, 2, 3, 6, 7, 9, 16, 20, 21, 25, 34, 35.
constexpr bool IsSubZoneGameTypeNumber(int type) { return IsOneOf(type, 1, 2, 3, 6, 7, 9, 16, 20, 21, 25, 34, 35); }

/// The variant of a map within its game type ("MapRuleSubType").
enum MapKind : int {
    kMapKindHumanBoss = 5,
    kMapKindRocketAndKnife = 6,
    kMapKindOneWay = 7,
    kMapKindGhostElimination = 8,
    kMapKindRacing = 9,
    kMapKindNoDeathTime = 11,
    kMapKindSoccer = 12,
    kMapKindBossArena = 13,
    kMapKindNeckAttack = 14,
    kMapKindBrokenStation = 15,  ///< defence map
    kMapKindGrenadeAndKnife = 16,
    kMapKindShipyard = 18,    ///< defence map
    kMapKindBattleShip = 19,  ///< defence map
    kMapKindCanyon = 21,
    kMapKindSpy = 1001,
};

#endif
