// The books that a character keeps of itself: a block of counters for the whole match, and the record that the round
// manager reports.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <cstdint>

/// Entries of `CCharacter::m_tScore`. They count the whole match.
enum ScoreEntry : int {
    kScoreKills = 0,
    kScoreDeaths = 1,
    kScoreHeadDeaths = 2,
    kScoreMode = 3,  ///< of the mode; in tagging, whom he has brought down or helped up, each once a round
    kScoreLives = 4,
    kScoreRoundsWon = 5,
    kScoreRoundsSurvived = 6,
    kScoreHeadKills = 7,
    kScoreGroupKills = 8,       ///< the first of 11, one for each weapon group
    kScoreGroupHeadKills = 19,  ///< the same for head kills
    kScoreBombsPlanted = 30,
    kScoreBombsExploded = 31,
    kScoreBombsDefused = 32,
    kScoreDamageGiven = 33,
    kScoreTeamKills = 34,
    kScoreStreakKills = 36,  ///< kills with another one shortly before
    kScoreLongStreaks = 37,  ///< streaks that reached three kills
    kScoreHumanWins = 43,    ///< rounds survived as a human, where heroes fight mutants
    kScoreAIKills = 44,      ///< points for monsters
    kScoreAIStartRound = 45,
    kScoreRunKills = 46,     ///< monsters that have died together where their chains met
    kScoreAIKillScore = 48,  ///< points for monsters with all bonuses
    kScoreAIDeaths30 = 64,   ///< deaths at kLevelBeforeBoss; those at kBossLevel stand below
    kScoreAIDamage30 = 65,
    kScoreAIDeaths31 = 68,
    kScoreAIDamage31 = 69,
    kScoreGoals = 71,  ///< in soccer, as the next one
    kScoreGoalPoints = 72,
    kScoreTripleKills = 73,  ///< kills by kDamageBrokenNeck, which count three times
    kScoreWeaponUse = 104,   ///< the first of 12: six `WeaponUse` records
    kScoreAssists = 116,
    kScoreEntries = 135,
};
using ScoreBlock = std::array<std::int32_t, kScoreEntries>;

/// Those that a resumed match keeps, in the order of `ResumeRecord::anScore`.
inline constexpr std::array<int, 7> kResumedScoreEntries{
    kScoreKills, kScoreDeaths, kScoreHeadDeaths, kScoreLives, kScoreRoundsWon, kScoreHeadKills, kScoreRoundsSurvived};

/// What happened to a player while he had one of his own weapons in hand.
struct WeaponUse {
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint16_t m_nKills = 0;
    std::uint32_t m_nDeaths = 0;  ///< against monsters: the damage done
};

/// Reported at the end of each round, in this order. Awards compare the counters A to H.
struct MatchRecord {
    std::int32_t m_nUserNumber = -1;
    std::int32_t m_nPoints = 0;       ///< A
    std::int32_t m_nObjectives = 0;   ///< B
    std::int32_t m_nAssists = 0;      ///< C
    std::int32_t m_nDamageDealt = 0;  ///< D
    std::int32_t m_nHeadshots = 0;    ///< E
    std::int32_t m_nHealth = 0;       ///< only the report itself fills it in
    std::int32_t m_nRevengeKills = 0;
    std::int32_t m_nMultiKills = 0;   ///< F: kills after the first of a streak
    std::int32_t m_nAceKills = 0;     ///< G
    std::int32_t m_nTripleKills = 0;  ///< streaks, by the length that they reached
    std::int32_t m_nQuadKills = 0;
    std::int32_t m_nFiveKills = 0;
    std::int32_t m_nSixKills = 0;  ///< or more
    std::int32_t m_nUnused = 0;    ///< always 0
    std::int32_t m_nShotsFired = 0;
    std::int32_t m_nFireCount = 0;  ///< accepted fire messages
    std::int32_t m_nShotsHit = 0;
    std::int32_t m_nRadioUses = 0;      ///< and events of some modes
    std::int32_t m_nMovedDistance = 0;  ///< H
    float m_fAccuracy = 0;              ///< percent
    float m_fLongestLife = 0;           ///< seconds
    bool m_bTookPart = false;           ///< in a round that counted
    bool m_bTopScore = false;           ///< as many points as there were enemies
    bool m_bKilledAce = false;
    bool m_bSurvived = false;
    bool m_bKilledLast = false;  ///< the last living member of a team
    bool m_bPlantedBomb = false;
    bool m_bDefusedBomb = false;
};

/// What the match records of all rounds add up to.
struct RoundTotals {
    std::uint16_t m_nKilledLast = 0;  ///< rounds, also the next but one, and those with a bomb
    std::uint16_t m_nAceKills = 0;
    std::uint16_t m_nManyAssists = 0;  ///< more than two
    std::uint16_t m_nRevengeKills = 0;
    std::uint16_t m_nPlantedBomb = 0;
    std::uint16_t m_nDefusedBomb = 0;
    std::uint32_t m_nDamageDealt = 0;
    std::uint16_t m_nFirstPlaces = 0;  ///< by points
    std::uint16_t m_nNextPlaces = 0;   ///< second and third
    std::uint16_t m_nMultiKills = 0;
    std::uint16_t m_nTripleKills = 0;
    std::uint16_t m_nQuadKills = 0;
    std::uint16_t m_nFiveKills = 0;
    std::uint16_t m_nSixKills = 0;
};
