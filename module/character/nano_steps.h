// What the sources about mutants and the human boss share.
#pragma once

#include "character/character.h"
#include "engine/host_table.h"
#include "rules/ep_mgr.h"

inline constexpr int kEveOfDeathHealth = 500;

constexpr bool IsGrownUp(int nanoId) { return IsOneOf(nanoId, 3, 6, 9, 12, 15, 27); }
constexpr bool IsBossNano(int nanoId) { return (nanoId >= 16 && nanoId <= 24) || (nanoId >= 31 && nanoId <= 33); }

// nano_state.cpp

HostRow GetNanoRow(const CCharacter& character);               ///< values of its kind of mutant
int GetNanoWeaponId(const CCharacter& character, int nanoId);  ///< its claws; -1 for none
/// What its skill throws; false for soldiers.
bool IsSkillWeapon(const CCharacter& character, std::uint16_t weaponId);
HostRow GetHumanBossRow();
int GetHumanBossKind();      ///< a character type; 0 without the table
bool UsesSecondHumanBoss();  ///< its kind and weapon stand in columns of their own
/// From the room's table for so many players. `grown` when the mutant keeps the health that it has.
void ApplyNanoHealth(CCharacter& character, int nanoId, bool grown);
/// What a blow of the human boss takes from a mutant. False without a table.
bool GetHumanBossDamage(int& damage, const DamageStruct& hit);
/// Tells a player what he can do as this kind of mutant; `extraSkill` comes on top. False when there is nothing to
/// tell.
bool TellNanoSkill(const CCharacter& character, int nanoId, std::uint8_t extraSkill);

// nano_growth.cpp

void SetNanoHealth(CCharacter& character, int health, int nanoId);  ///< -1: what it had before
void DrainHealth(CCharacter& character, int amount);                ///< which can kill
/// Tells everybody, by whom he was infected too.
void AnnounceNano(CCharacter& nano, std::uint8_t infector, int gameType);
void ResetMoveChecks(CCharacter& character);  ///< a player moves otherwise from now on

// score.cpp

/// What scores in the transformation modes (`CCharacter::AddNanoModeScore`), by whose score it is. Bosses are mutants
/// of the special kinds.
enum NanoScoreEvent : int {
    kScoresMutantsWin = 0,
    kScoresHumansWin = 1,
    kScoresMutantDies = 2,
    kScoresInfected = 3,
    kScoresInfects = 4,
    kScoresKillsMutant = 5,
    kScoresKillsHuman = 6,
    kScoresHumanDies = 7,
    kScoresInfectsHero = 8,
    kScoresBossInfects = 9,
    kScoresKillsBoss = 10,
    kScoresKillsHumanBoss = 11,
    kScoresBossKillsHumanBoss = 12,
    kScoresHumanBossKills = 13,
    kScoresHumanBossKillsBoss = 14,
};

/// What such an event is worth.
struct NanoEvent {
    int m_nKills = 0;
    int m_nArmedKills = 0;  ///< the same with a special weapon; 0: no difference
    int m_nDeaths = 0;
    bool m_bCountsForLife = false;
    bool m_bPaysEachKill = false;       ///< else once
    bool m_bPaysAsSingleKills = false;  ///< each of them no more than if it were the only one
    int m_nEP = kEPKillEnemy;
    int m_nGP = kGPKillEnemy;
};
void BookNanoEvent(CCharacter& character, int userNumber, const NanoEvent& event);
