// What is played in a room, and on what kind of map. Who adds a game type begins here: its row of the table says what
// it has in common with others.
#ifndef SHELL_GAME_TYPES_H
#define SHELL_GAME_TYPES_H

#include <array>
#include <cstdint>

/// `RoomInfo::nGameType`.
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

enum GameTypeTrait : std::uint64_t {
    // Who plays.
    kIsAgainstMonsters = 1ull << 0,  ///< players together against monsters
    kIsWave = 1ull << 1,             ///< the Wave modes
    kTransforms = 1ull << 2,         ///< chosen players become mutants
    kIsSlotTeam = 1ull << 3,  ///< every player is a team of his own until the rule says something else; the room's team
                              ///< value is the slot
    kIsBoardedAlone = 1ull << 4,      ///< the score board shows each player as a team
    kIsArcadeFreeForAll = 1ull << 5,  ///< everybody for himself, in a single round of many lives
    kHasRadioTexts = 1ull << 6,       ///< radio messages have a text

    // Rounds and how they end.
    kHasOneRound = 1ull << 7,       ///< the match is one round
    kHasOneLifeARound = 1ull << 8,  ///< rounds begin with everybody alive, and what they dropped still lying there
    kRespawnsAtOnce = 1ull << 9,    ///< who comes into the round plays at once, and the dead come back after their time
    kHasMutantsWhoComeBack = 1ull << 10,  ///< dead mutants come back with a time of their own; blasts spare mates
    kHasGoal = 1ull << 11,                ///< the round lasts until a goal is reached, or as many minutes
    kEndsItsRounds = 1ull << 12,          ///< the rule ends its rounds itself
    kEndsByClock = 1ull << 13,            ///< the match ends when its time is over
    kMayVoteForRoundEnd = 1ull << 14,     ///< when only bots are left alive, players may vote to end the round
    kBeginsRoundAnew = 1ull << 15,        ///< on another server the round begins anew
    kWaitsForAllElsewhere = 1ull << 16,   ///< a new round there waits for all: latecomers only watch
    kChecksPlacesAtStart = 1ull << 17,    ///< places are checked when the time to buy is over

    // Scores, wins and rewards.
    kScoresTeamKills = 1ull << 18,      ///< kills are the team's score
    kScoresRounds = 1ull << 19,         ///< rounds won are the team's score
    kIsWonByTeams = 1ull << 20,         ///< a team wins the match
    kReportsBestPlayer = 1ull << 21,    ///< the match report marks the best player
    kForgetsDraws = 1ull << 22,         ///< nothing is paid for a drawn round
    kIsMatchOfRounds = 1ull << 23,      ///< points for the match go by its rounds
    kHasMatchPoints = 1ull << 24,       ///< points for the whole match, though not by its rounds
    kHasTeamAwards = 1ull << 25,        ///< the best of a team are rewarded after each round, also for their assists
    kHonoursBomb = 1ull << 26,          ///< the best player of a round is who decided it, with the bomb or without
    kHonoursKills = 1ull << 27,         ///< the best player of a round is who killed most
    kCountsDamage = 1ull << 28,         ///< damage done to enemies counts for the awards
    kAnnouncesFirstKill = 1ull << 29,   ///< the first kill is announced
    kBooksHeadshotDeaths = 1ull << 30,  ///< a death by a shot in the head has its experience
    kHasNoAce = 1ull << 31,             ///< nobody is the ace
    kBoardsModeScore = 1ull << 32,      ///< the score board has the mode's own score

    // Weapons, items and what people can do.
    kHasAllBagPlaces = 1ull << 33,          ///< the last two places of a bag count, too: they are for further grenades
    kHasScannedGrenades = 1ull << 34,       ///< an item adds a scanned grenade to the bag
    kChoosesWeapons = 1ull << 35,           ///< the room says which weapons are allowed, not the map
    kForbidsCharacterWeapons = 1ull << 36,  ///< nobody brings his character's own weapon
    kForbidsSpecialKick = 1ull << 37,       ///< characters' special kicks are off
    kForbidsEnergySteals = 1ull << 38,      ///< kAbilityEnergySteal and the second one are off
    kLeavesWeapons = 1ull << 39,            ///< dropped weapons vanish after a while, since the round goes on
    kHasWeaponsOfOneSide = 1ull << 40,      ///< some weapons never hurt their owner's side
    kCountsKnockBack = 1ull << 41,          ///< the check of speeds allows for knock-backs

    // The level.
    kKeepsItsRule = 1ull << 42,    ///< maps with a rule of their own don't replace the mode's
    kHasNoBombSites = 1ull << 43,  ///< clients don't hear of bomb sites
    kTellsOfBomb = 1ull << 44,     ///< who joins hears of the bomb
    kHasSubZones = 1ull << 45,     ///< levels with special zones of gravity and movement
};

struct GameTypeRow {
    GameType type;
    std::uint64_t traits;
};

inline constexpr GameTypeRow kGameTypes[] = {
    {kGameTypeTeamMatch, kHasRadioTexts | kHasOneLifeARound | kMayVoteForRoundEnd | kChecksPlacesAtStart |
                             kScoresRounds | kIsWonByTeams | kIsMatchOfRounds | kHasTeamAwards | kHonoursBomb |
                             kCountsDamage | kAnnouncesFirstKill | kBooksHeadshotDeaths | kHasAllBagPlaces |
                             kHasScannedGrenades | kTellsOfBomb | kHasSubZones},
    {kGameTypeTeamDeathMatch, kHasOneRound | kRespawnsAtOnce | kHasGoal | kEndsByClock | kScoresTeamKills |
                                  kIsWonByTeams | kBooksHeadshotDeaths | kLeavesWeapons | kHasNoBombSites |
                                  kHasSubZones},
    {kGameTypeGhostMatch, kHasOneLifeARound | kChecksPlacesAtStart | kScoresRounds | kIsWonByTeams | kIsMatchOfRounds |
                              kHonoursBomb | kBooksHeadshotDeaths | kTellsOfBomb | kHasSubZones},
    {kGameTypeDeathMatch, kIsSlotTeam | kIsBoardedAlone | kHasOneRound | kRespawnsAtOnce | kHasGoal | kEndsByClock |
                              kReportsBestPlayer | kHasMatchPoints | kCountsDamage | kAnnouncesFirstKill |
                              kChoosesWeapons | kLeavesWeapons | kHasNoBombSites},
    {kGameTypeNano, kTransforms | kIsSlotTeam | kIsBoardedAlone | kReportsBestPlayer | kHasMatchPoints | kHasNoAce |
                        kHasAllBagPlaces | kHasScannedGrenades | kForbidsSpecialKick | kForbidsEnergySteals |
                        kLeavesWeapons | kHasWeaponsOfOneSide | kCountsKnockBack | kHasNoBombSites},
    {kGameTypeLimitedWeapons, kHasOneRound | kIsWonByTeams | kHonoursKills | kBooksHeadshotDeaths | kHasSubZones},
    {kGameTypeOneWay, kHasOneLifeARound | kMayVoteForRoundEnd | kChecksPlacesAtStart | kScoresRounds | kIsWonByTeams |
                          kForgetsDraws | kIsMatchOfRounds | kHonoursKills | kBooksHeadshotDeaths | kHasAllBagPlaces |
                          kHasScannedGrenades | kForbidsCharacterWeapons | kHasSubZones},
    {kGameTypeMoneyMatch, kHasOneLifeARound | kMayVoteForRoundEnd | kScoresRounds | kIsWonByTeams | kIsMatchOfRounds |
                              kBooksHeadshotDeaths | kHasAllBagPlaces | kHasScannedGrenades},
    {kGameTypeEscape, kHasOneRound | kRespawnsAtOnce | kEndsByClock | kBooksHeadshotDeaths | kHasNoAce |
                          kLeavesWeapons | kHasNoBombSites | kHasSubZones},
    {kGameTypeTutorial, kForbidsCharacterWeapons | kForbidsSpecialKick},
    {kGameTypeAI, kIsAgainstMonsters | kEndsByClock | kBeginsRoundAnew | kHasNoAce | kForbidsSpecialKick |
                      kForbidsEnergySteals | kLeavesWeapons | kCountsKnockBack | kKeepsItsRule | kHasNoBombSites},
    {kGameTypeNano3, kTransforms | kIsSlotTeam | kIsBoardedAlone | kHasMutantsWhoComeBack | kReportsBestPlayer |
                         kHasMatchPoints | kHasNoAce | kHasAllBagPlaces | kHasScannedGrenades | kForbidsSpecialKick |
                         kForbidsEnergySteals | kLeavesWeapons | kCountsKnockBack | kHasNoBombSites},
    {kGameTypeWeaponTraining, kForbidsCharacterWeapons | kForbidsSpecialKick},
    {kGameTypeZeda4Expansion, kTransforms | kIsSlotTeam | kIsBoardedAlone | kHasMutantsWhoComeBack |
                                  kReportsBestPlayer | kHasMatchPoints | kHasNoAce | kHasAllBagPlaces |
                                  kHasScannedGrenades | kForbidsSpecialKick | kForbidsEnergySteals | kLeavesWeapons |
                                  kHasWeaponsOfOneSide | kCountsKnockBack | kHasNoBombSites},
    {kGameTypeWave, kIsWave | kBeginsRoundAnew | kWaitsForAllElsewhere | kKeepsItsRule | kHasNoBombSites},
    {kGameTypeGhostElimination,
     kHasRadioTexts | kScoresRounds | kForgetsDraws | kHonoursBomb | kKeepsItsRule | kHasSubZones},
    {kGameTypeGhostInjection,
     kHasRadioTexts | kScoresRounds | kForgetsDraws | kHonoursKills | kHasNoAce | kKeepsItsRule},
    {kGameTypeZeda4, kTransforms | kIsSlotTeam | kIsBoardedAlone | kHasMutantsWhoComeBack | kHasMatchPoints |
                         kHasNoAce | kHasAllBagPlaces | kHasScannedGrenades | kForbidsCharacterWeapons |
                         kForbidsSpecialKick | kForbidsEnergySteals | kLeavesWeapons | kHasWeaponsOfOneSide |
                         kHasNoBombSites},
    {kGameTypeVazu6, kIsSlotTeam | kIsBoardedAlone | kBeginsRoundAnew | kHasScannedGrenades | kForbidsSpecialKick |
                         kForbidsEnergySteals | kKeepsItsRule},
    {kGameTypeSuperSoldierTD, kIsWave | kRespawnsAtOnce | kHasGoal | kEndsByClock | kScoresTeamKills | kIsWonByTeams |
                                  kLeavesWeapons | kKeepsItsRule | kHasSubZones},
    {kGameTypeLightTeamMatch, kHasRadioTexts | kHasOneLifeARound | kMayVoteForRoundEnd | kChecksPlacesAtStart |
                                  kScoresRounds | kIsWonByTeams | kIsMatchOfRounds | kHasTeamAwards | kHonoursBomb |
                                  kCountsDamage | kAnnouncesFirstKill | kBooksHeadshotDeaths | kHasAllBagPlaces |
                                  kHasScannedGrenades | kKeepsItsRule | kHasSubZones | kWaitsForAllElsewhere},
    {kGameTypeSpy, kHasRadioTexts | kHasTeamAwards | kCountsDamage | kAnnouncesFirstKill | kHasAllBagPlaces |
                       kHasScannedGrenades | kBeginsRoundAnew | kWaitsForAllElsewhere},
    {kGameTypeCaptainMatch, kHasOneLifeARound | kMayVoteForRoundEnd | kChecksPlacesAtStart | kScoresRounds |
                                kIsWonByTeams | kIsMatchOfRounds | kBooksHeadshotDeaths | kHasAllBagPlaces |
                                kHasScannedGrenades | kKeepsItsRule | kBeginsRoundAnew | kWaitsForAllElsewhere},
    {kGameTypeAI2, kIsAgainstMonsters | kEndsByClock | kBeginsRoundAnew | kHasNoAce | kForbidsSpecialKick |
                       kForbidsEnergySteals | kLeavesWeapons | kCountsKnockBack | kHasNoBombSites},
    {kGameTypeSuperSoldierTM, kIsWave | kChecksPlacesAtStart | kScoresRounds | kIsWonByTeams | kHasMatchPoints |
                                  kHonoursBomb | kHasAllBagPlaces | kHasScannedGrenades | kTellsOfBomb | kHasSubZones},
    {kGameTypeBotDeathMatch, kRespawnsAtOnce | kHasGoal | kEndsByClock | kScoresTeamKills | kIsWonByTeams |
                                 kForbidsEnergySteals | kLeavesWeapons | kKeepsItsRule | kHasNoBombSites},
    {kGameTypeSheep, kIsSlotTeam | kIsBoardedAlone | kIsArcadeFreeForAll | kHasOneRound | kEndsItsRounds | kHasNoAce |
                         kBoardsModeScore | kChoosesWeapons | kLeavesWeapons | kHasNoBombSites | kBeginsRoundAnew},
    {kGameTypeBotMixedMatch, kRespawnsAtOnce | kHasGoal | kEndsByClock | kScoresTeamKills | kIsWonByTeams |
                                 kLeavesWeapons | kKeepsItsRule | kHasNoBombSites},
    {kGameTypeKings, kIsSlotTeam | kIsBoardedAlone | kEndsItsRounds | kEndsByClock | kBeginsRoundAnew |
                         kWaitsForAllElsewhere | kScoresRounds | kReportsBestPlayer | kHasNoAce | kHasNoBombSites},
    {kGameTypeTagging,
     kChecksPlacesAtStart | kScoresRounds | kIsWonByTeams | kIsMatchOfRounds | kHonoursBomb | kHasAllBagPlaces},
    {kGameTypeAI3, kIsAgainstMonsters | kEndsByClock | kBeginsRoundAnew | kHasNoAce | kForbidsSpecialKick |
                       kForbidsEnergySteals | kLeavesWeapons | kCountsKnockBack | kHasNoBombSites},
    {kGameTypeBotTeamMatch, kHasRadioTexts | kScoresRounds | kIsWonByTeams | kHasTeamAwards | kCountsDamage |
                                kAnnouncesFirstKill | kHasAllBagPlaces | kHasScannedGrenades | kForbidsEnergySteals |
                                kKeepsItsRule},
    {kGameTypeCoin, kIsSlotTeam | kIsBoardedAlone | kIsArcadeFreeForAll | kHasOneRound | kEndsItsRounds | kHasNoAce |
                        kBoardsModeScore | kChoosesWeapons | kLeavesWeapons | kHasNoBombSites | kBeginsRoundAnew},
    {kGameTypeBigHead, kHasOneRound | kRespawnsAtOnce | kHasGoal | kScoresTeamKills | kIsWonByTeams |
                           kBooksHeadshotDeaths | kHasNoAce | kBoardsModeScore | kHasAllBagPlaces | kChoosesWeapons |
                           kLeavesWeapons | kHasSubZones},
    {kGameTypeEscapeTeamMatch, kHasRadioTexts | kHasOneLifeARound | kBeginsRoundAnew | kChecksPlacesAtStart |
                                   kScoresRounds | kIsWonByTeams | kHasMatchPoints | kHasTeamAwards | kCountsDamage |
                                   kAnnouncesFirstKill | kHasAllBagPlaces | kHasSubZones},
    {kGameTypeWeaponMaster, kIsSlotTeam | kIsArcadeFreeForAll | kHasOneRound | kAnnouncesFirstKill | kChoosesWeapons |
                                kForbidsCharacterWeapons | kLeavesWeapons},
    {kGameTypeNanoSpecial, kTransforms | kIsSlotTeam | kIsBoardedAlone | kHasMatchPoints | kHasNoAce |
                               kHasAllBagPlaces | kHasScannedGrenades | kForbidsSpecialKick | kForbidsEnergySteals |
                               kLeavesWeapons | kHasNoBombSites},
};

/// Traits by number. A number that no game type has gets none.
inline constexpr auto kTraitsOfType = [] {
    std::array<std::uint64_t, 128> traits{};
    for (const GameTypeRow& row : kGameTypes) traits[row.type] = row.traits;
    return traits;
}();

constexpr bool HasTrait(int type, GameTypeTrait trait) {
    return type >= 0 && type < static_cast<int>(kTraitsOfType.size()) && (kTraitsOfType[type] & trait) != 0;
}

// Groups that have a name.

constexpr bool IsAIGameType(int type) { return HasTrait(type, kIsAgainstMonsters); }
constexpr bool IsWaveGameType(int type) { return HasTrait(type, kIsWave); }
constexpr bool IsTransformationGameType(int type) { return HasTrait(type, kTransforms); }
constexpr bool IsSlotTeamGameType(int type) { return HasTrait(type, kIsSlotTeam); }
constexpr bool IsSubZoneGameTypeNumber(int type) { return HasTrait(type, kHasSubZones); }

/// Somebody is or becomes a mutant; in kGameTypeVazu6 the rule makes them.
constexpr bool HasMutants(int type) { return IsTransformationGameType(type) || type == kGameTypeVazu6; }

/// Transformation with heroes.
constexpr bool IsZeda4GameType(int type) { return IsOneOf(type, kGameTypeZeda4Expansion, kGameTypeZeda4); }

/// The ghost matches with changing sides. kGameTypeGhostMatch, the old one, shares only some of their rules.
constexpr bool IsGhostGameType(int type) { return IsOneOf(type, kGameTypeGhostElimination, kGameTypeGhostInjection); }

/// Bots that fight each for itself, in one round of many lives.
constexpr bool IsSoloBotGameType(int type) { return IsOneOf(type, kGameTypeBotDeathMatch, kGameTypeBotMixedMatch); }

/// Bots that the server drives: the same, and kGameTypeBotTeamMatch, where they have squads.
constexpr bool IsBotGameType(int type) { return IsSoloBotGameType(type) || type == kGameTypeBotTeamMatch; }

#endif
