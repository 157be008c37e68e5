// What weapons, and characters of some types, can do beside their usual work: the numbers in "VVIPBuffFlag" and
// "VVIPCharBuffFlag". kItemAbilityTable has the values that belong to them.
#pragma once

enum ItemAbility : int {
    kAbilityAny = 0,              ///< whatever it is
    kAbilityClassRounds = 6,      ///< more rounds for weapons of some classes
    kAbilityOwnPoints = 7,        ///< more points against monsters
    kAbilitySharedPoints = 11,    ///< the same for all players
    kAbilityHeadKillRounds = 12,  ///< rounds for a kill by a hit in the head
    kAbilityFastKnives = 14,
    kAbilityMatchEnd = 15,  ///< a draw when the match ends
    kAbilitySharedPoints2 = 17,
    kAbilityShotEffect = 19,  ///< may act at each hit
    kAbilityFastChange = 20,
    kAbilityExtraLives = 24,
    kAbilityClassRounds2 = 25,
    kAbilityRapidThrow = 30,
    kAbilitySpeed = 32,
    kAbilitySprint = 34,
    kAbilityAxe = 37,             ///< a better one, in rooms where axes are thrown
    kAbilityAllRounds = 40,       ///< more rounds
    kAbilityNanoRounds = 42,      ///< more rounds where there are mutants
    kAbilityOfClient = 43,        ///< what it does is up to the client
    kAbilityBurstThrow = 44,      ///< in some modes, elsewhere like kAbilityRapidThrow
    kAbilityBlastGuard = 46,      ///< against the explosives of team-mates
    kAbilityCountedKills = 49,    ///< the kills with such a weapon are counted
    kAbilityAIRounds = 51,        ///< more rounds against monsters; a primary weapon gives way to its link there
    kAbilityRandomWeapon = 52,    ///< turns into one of twenty others
    kAbilityMeleeLink = 53,       ///< gives way to its link
    kAbilityEnergySteal = 54,     ///< the kills with such a weapon are energy steals
    kAbilityEnergySteal2 = 55,    ///< allowed where the first one is, but nothing asks for it
    kAbilityAttackerNotice = 58,  ///< its owner hears who has hit him
    kAbilityScan = 60,            ///< of the weapon that has killed its owner
    kAbilityMarker = 61,          ///< on the map
    kAbilityOwnWeapon = 62,       ///< of a character, who moves with it in his way; a gun is allowed on maps for knives
    kAbilityTransform = 63,       ///< into another kind of mutant, by chance
    kAbilityRapidThrow2 = 65,
    kAbilityReplacement = 67,  ///< counts as the weapon of a bag that it replaces
    kAbilityLinkedByMap = 68,  ///< the map decides whether it gives way to its link
};

inline constexpr int kClassRoundsAbilities[] = {kAbilityClassRounds, kAbilityClassRounds2};

// Of these the first one that a character's type has counts.
inline constexpr int kThrowAbilities[] = {kAbilityBurstThrow, kAbilityRapidThrow, kAbilityRapidThrow2};
inline constexpr int kLookAbilities[] = {31, 47, 66};  ///< another look
inline constexpr int kKickAbilities[] = {29, 48, 64};  ///< a special kick

inline constexpr int kAnyWeaponClass = 13;  ///< where a player's abilities are counted by "WeaponClass"
