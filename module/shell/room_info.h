// What the server application has said about the match: the room, its sixteen users, and the match that is resumed,
// if there is one. Rules also keep values of the running match here.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <string>

class HostTable;

inline constexpr int kBagCount = 7;  ///< also called sacks
inline constexpr int kOwnedItemCount = 30;

/// How a match is won (`RoomInfo::nWinType`).
enum WinType : int {
    kWinByRounds = 0,
    kWinByKills = 1,
    kWinByTime = 2,
    kWinGhostVariant11 = 11,  ///< of kGameTypeGhostElimination and kGameTypeGhostInjection
    kWinGhostVariant12 = 12,
};

enum RoomDifficulty : int { kDifficultyEasy = 0, kDifficultyNormal = 1, kDifficultyHard = 2 };

/// Which weapons are allowed (`RoomInfo::nWeaponMode`).
enum WeaponMode : int {
    kRoomAllWeapons = 0,
    kRoomNoGuns = 1,
    kRoomNoPrimary = 2,
    kRoomSnipers = 3,
    kRoomNoExplosives = 4,
    kRoomShotguns = 5,
};

/// How the nano modes reward and strengthen.
struct NanoSettings {
    std::array<std::int32_t, 3> anGaugeStep{};
    std::int32_t nHeroPoints = 0;  ///< for turning the hero
    // Growth of a nano.
    std::int32_t nGain = 0;
    std::int32_t nLifeGain = 0;
    std::int32_t nAbsorbGain = 0;
    std::int32_t nRegain = 0;
    std::int32_t nDamageStep = 0;
    std::int32_t nGaugeMax = 0;
    std::int32_t nLifeLimit = 0;  ///< -1: no limit
    float fReentryFactor = 0;     ///< of the health
    bool bGrowth = false;
    std::uint8_t nHero = 0;
    std::int32_t nHeroWeapon = 0;
};

struct RoomInfo {
    bool bReadyAtOnce = false;            ///< everybody is ready at once; no forced end
    bool bFixedStarts = false;            ///< fixed starts and bomb carrier
    bool bMayEndEarly = false;            ///< the match may be decided early
    bool bOnlyReportsLatecomers = false;  ///< late joiners are only reported to the server application; no vote kicks
    bool bDecideMatch = false;            ///< captain match
    int nGameType = kGameTypeTeamMatch;   ///< a GameType
    int nMapKind = 0;                     ///< a MapKind
    bool bStartWithAnyPlayer = false;     ///< test room: starts with whoever is there
    float fRoundTime = 150;               ///< seconds, -1 for no limit
    float fBuyTime = 3;                   ///< seconds
    int nRoundLimit = -1;                 ///< -1: none
    int nWinType = kWinByRounds;          ///< a WinType; its difficulty and variant in the AI modes
    int nGoal = 0;                        ///< wins, kills or minutes, by nWinType
    int nDropMode = 2;
    int nTeamAssignment = 0;        ///< of the team table
    bool bTeamDamage = false;       ///< team-mates' hits count a quarter
    std::uint16_t nStartMoney = 0;  ///< 0: armour is free
    std::uint8_t nBombTeam = 0;
    std::uint8_t nHiddenTeam = 0;  ///< ghost matches
    float fRespawnTime = 0;        ///< seconds
    int nWeaponMode = 0;           ///< a WeaponMode
    bool bThrowOption = true;
    bool bTeamChange = false;      ///< kGameTypeEscape
    bool bTagOption = false;       ///< captain match
    std::uint8_t nThrowAxe = 255;  ///< see IsThrowingAxeRoom
    bool bVVIP = false;
    int nMaxUser = kMaxPlayers;  ///< not the number of users: that is GetUserCount

    // Matches against monsters.
    int nAILevel = 0;  ///< from 1
    int nStage = 0;    ///< what StageRowKey answers
    int nBaseLife = 0;
    float fAIAttackBonus = 0;
    float fReviveDistance = 0;  ///< squared, cm
    float fReviveWait = 0;
    float fAIAmmoRate = 0;
    int nReviveLimit = 0;  ///< for each player, like the next one
    int nHealLimit = 0;
    int nDifficulty = 0;                          ///< a RoomDifficulty
    std::array<std::uint16_t, 2> anFuncWeapon{};  ///< the two item weapons

    NanoSettings tNano;
    const HostTable* pNano3HPTable = nullptr;
    const HostTable* pZeda4HPTable = nullptr;

    bool bHandicap = false;
    std::array<std::int32_t, 2> anTeamHandicap{};
    std::array<std::array<std::string, 5>, 3> szRewardCode;  ///< at most 11 characters each
    bool bWireBomb = false;
    bool bZeda4Expansion = false;
    std::array<std::int32_t, kMaxPlayers> anVoteRequester = EmptyRequesters();  ///< user numbers, -1: free
    bool bFixedRoundTime = false;  ///< 240 s in a team death match; no early decision

private:
    static constexpr std::array<std::int32_t, kMaxPlayers> EmptyRequesters() {
        std::array<std::int32_t, kMaxPlayers> none{};
        none.fill(-1);
        return none;
    }
};

/// An item that a user has brought along. Characters keep a copy each.
struct OwnedItem {
    std::int32_t nId = 0;  ///< 0 or -1: none
    std::uint16_t nType = 0;
    std::int32_t nValue = 0;
    std::uint16_t nCount = 0;
    std::uint64_t nSerial = 0;
    std::uint32_t nUses = 0;  ///< in the match, for the server application
};

/// The tech card of a bag (Wave modes).
struct TechCardRecord {
    std::uint8_t nLevel = 0;                ///< how far it is enchanted
    std::array<std::uint16_t, 10> anGem{};  ///< item ids; kNoItem ends the list early
    std::int16_t nType = -1;                ///< -1: none
};

/// What is mounted on a weapon. Clients know the four lowest bytes of each entry.
using WeaponParts = std::array<std::uint64_t, 5>;

struct WeaponBag {
    std::int32_t nLook = 0;  ///< handed on when the melee weapon is made
    std::array<std::uint16_t, 6> anWeapon{kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon};
    std::array<bool, 6> abWeaponFlag{};
    std::uint32_t nShotCount = 0;  ///< of this match
    TechCardRecord tTechCard;
    bool bCarriedAmmo = false;  ///< the next two are still to be used
    std::array<std::int32_t, 2> anCarriedAmmo{};
};

struct Achievement {
    std::int32_t nMainCode = -1;
    std::int32_t nLevel = -1;
    std::int32_t nType = 0;  ///< 0: none
    std::int32_t nValue = -1;
    std::int32_t nLimitCount = -1;
};

struct AccessoryEffect {
    std::int32_t nId = -1;
    std::int32_t nLevel = -1;
    std::uint32_t nValue = 0;
};

struct AccessoryRecord {
    std::int32_t nState = -1;                ///< 2: its effects don't count
    std::array<std::uint32_t, 3> anValue{};  ///< the last one is only reported
    bool bActive = true;                     ///< its main function is on
    std::int32_t nMainFunction = -1;
    std::array<AccessoryEffect, 3> tEffect;
};

/// Kills with one weapon of a bag.
struct WeaponKillRecord {
    std::uint64_t nSerial = 0;
    std::uint32_t nKills = 0;
};

struct WeaponStateRecord {
    std::array<std::int32_t, 2> anValue{-1, -1};
    WeaponParts tParts{};
    std::uint16_t nPending = 0;
};

/// A bag as it was before its owner took up a scanned weapon.
struct BagBackup {
    bool bValid = false;
    std::int8_t nBag = 0;
    std::int32_t nSlot = 0;
    WeaponBag tBag;
    WeaponParts tParts{};
};

struct UserInfo {
    bool bInUse = false;
    std::int32_t nUserNumber = -1;  ///< by which the server application knows the user
    std::string szUserID;           ///< at most 12 characters
    std::string szUserCharname;     ///< at most 13 characters: the name that others see
    std::string szText3;            ///< at most 15 characters, only reported, like the next one
    std::int32_t nValue7 = 0;
    std::int32_t nTeamNumber = -1;  ///< -1: none
    bool bComputer = false;
    bool bObserver = false;        ///< enters as character kind 2
    std::uint8_t nTeam = kNoTeam;  ///< as the room sent it, or the slot number in some game types

    // Looks and belongings.
    std::int32_t tCharItemInfoIndex = -1;
    std::array<std::int32_t, 7> aDressItemInfoIndex{-1, -1, -1, -1, -1, -1, -1};
    std::array<OwnedItem, kOwnedItemCount> tItem;
    TechCardRecord tTechCard;
    std::array<std::uint16_t, 5> anWeapon{kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon};  ///< the last: bomb
    std::uint8_t nHelmet = 255;                                                                    ///< 255: none
    std::uint8_t nBodyArmor = 255;
    std::array<WeaponBag, kBagCount> tBag;
    std::array<std::array<WeaponKillRecord, 3>, kBagCount> tWeaponKill;    ///< for each bag and its first three slots
    std::array<std::array<WeaponStateRecord, 3>, kBagCount> tWeaponState;  ///< the same
    std::array<AccessoryRecord, 2> tAccessory;
    std::array<Achievement, 20> tAchievement;

    // The weapon of the killer that the user may scan.
    std::uint16_t nScanWeapon = kNoWeapon;
    WeaponParts anScanWeaponState{};
    bool bScanOffered = false;
    BagBackup tBagBackup;

    // What the belongings are good for.
    std::array<std::int32_t, 13> anItemBonus{};    ///< by the weapon's class
    std::array<std::int32_t, 13> anAIItemBonus{};  ///< the same against monsters
    bool bInfiniteAmmo = false;                    ///< in matches against monsters
    bool bPrivilege = false;
    bool bNoDamage = false;   ///< hits take no health
    std::uint8_t nRank = 54;  ///< 54 is the lowest
    std::uint32_t nVoteImmunity = 0;
    std::uint32_t nMissionBase = 0;                            ///< experience from before the match
    std::array<std::uint16_t, kOwnedItemCount> anCheckItem{};  ///< item ids that the cheat checks read

    // This match.
    float fJoinTime = 0;  ///< of the round manager's clock
    bool bJoinedLate = false;
    bool bAIListSent = false;      ///< knows all monsters
    std::uint8_t nEntryLevel = 0;  ///< level of the monsters' match that the user joins late
    std::int32_t nSavedAIScore = 0;
    std::array<std::string, 3> szRewardCode;  ///< won in it; at most 11 characters each
    bool bSoccerEntry = false;                ///< no move check until the next respawn

    // The defence weapon of the tower modes.
    std::uint8_t nPVLevel = 0;
    std::uint8_t nDefenceWeaponLevel = 0;  ///< at most 7
    std::uint8_t nDefenceWeaponType = 0;
    std::array<std::uint8_t, 11> anDefenceWeapon{};

    // Only passed on to clients and to the spectating server.
    std::uint64_t nSerial = 0;
    std::array<std::uint8_t, 34> tClientBlock{};
    std::array<std::uint16_t, 4> anClientValue{};
    std::array<bool, 3> abClientFlag{};
};

struct UserInfos {
    std::array<UserInfo, kMaxPlayers> tUser;
    std::int32_t nCount = 0;  ///< of people, without computer players
};

struct ResumedWeapon {
    std::uint16_t nId = kNoWeapon;
    bool bOption = false;
    std::int32_t nClip = 0;
    std::int32_t nReserve = 0;
};

/// Where a user of the resumed match stood.
struct ResumeRecord {
    bool bInUse = false;
    std::int32_t nUserNumber = 0;
    std::int32_t nHealth = 0;
    std::array<std::int32_t, 7> anScore{};  ///< entries 0, 1, 2, 4, 5, 7 and 6 of the character's score, in this order
    bool bDead = false;                     ///< or takes no part: doesn't come back alive
    bool bPresent = false;
    float fRespawnTime = 0;                  ///< seconds
    float fBuyTime = 0;                      ///< seconds that are left
    std::uint8_t nWeaponSlot = 0;            ///< in hand
    std::array<ResumedWeapon, 8> tWeapon;    ///< by TargetSlot
    std::array<std::uint32_t, 2> anExtra{};  ///< nobody here fills or reads it
    LTVector position;
    LTRotation rotation;
    std::int32_t nEP = 0, nGP = 0, nBaseEP = 0, nBaseGP = 0;
    std::array<std::uint16_t, kBagCount> anShotCount{};
    std::array<std::uint16_t, 11> anCounterA{}, anCounterB{};  ///< by the weapon's class
    std::array<std::uint8_t, 3> anResult{};
    std::uint16_t nResult = 0;
    std::uint8_t nLastResult = 0;
    std::uint8_t nItemCount = 0;
    std::array<OwnedItem, kOwnedItemCount> tItem;

    bool ComesBackAlive() const { return !bDead && nHealth > 0; }
};

struct ResumedTeam {
    std::int32_t nRoundWins = 0;  ///< or kills
    std::int32_t nWinStreak = 0;
    std::int32_t nDeaths = 0;
    std::int32_t nRoundDeaths = 0;
};

struct ResumedGrenade {
    std::uint16_t nWeapon = 0;
    LTVector start;
    LTVector velocity;
    float fTime = 0;
    std::uint8_t nThrower = 0;
};

/// A match in progress: told to the one who goes on with it, and given back to us to resume it.
struct RoomExtInfo {
    bool bResumed = false;
    std::array<ResumedTeam, kMaxPlayers> tTeam;
    bool bRoundInProgress = false;
    bool bRoundCounts = false;
    float fRoundTimeLeft = 0;
    float fRoundPlayTime = 0;
    float fWaitBetweenRounds = 0;
    float fModeTime = 0;
    bool bBombPlanted = false;
    float fBombTime = 0;
    std::int32_t nBombPlanter = 0;  ///< user number
    bool bBombDropped = false;
    LTVector bombPosition;
    std::uint8_t nGrenadeCount = 0;
    std::array<ResumedGrenade, 5> tGrenade;
    std::array<std::int32_t, 7> anRoundEndReason{};  ///< how many rounds ended by each
    std::array<ResumeRecord, kMaxPlayers> tSlot;
};

// The records. Slots above 15 answer null, -1 or do nothing.

/// Never null.
RoomInfo* GetRoomInfo();
void SetRoomInfo(const RoomInfo& room);
inline int GetGameType() { return GetRoomInfo()->nGameType; }
inline bool IsThrowingAxeRoom() { return GetRoomInfo()->nThrowAxe == 1; }

/// A record for every slot from 0 to 15: test `bInUse`.
UserInfo* GetUserInfoSlot(int slot);
const UserInfo* GetPresentUser(int slot);  ///< null while nobody is there
int FindUserSlot(int userNumber);          ///< -1 for none
UserInfo* GetUserInfoSlotCopy(int slot);   ///< as it was received
/// Answers whether one of them is a person.
bool SetUserInfos(const UserInfos& users);
int GetUserCount();
void SetUserCount(int count);
/// Whether the last person among the users has another team than team number; -1 without people.
int GetUserTeamMismatchFlag();

/// Never null: test `bResumed`.
RoomExtInfo* GetRoomExtInfo();
void SetRoomExtInfo(const RoomExtInfo& match);

// Teams on the score board, -1 for none.
void ResetSlotTeamIndices();
void SetSlotTeamIndex(int slot, int team);
int GetSlotTeamIndex(int slot);

/// Game type that the map is made for.
void SetMatchMapType(int gameType);
int GetMatchMapType();

// Difficulty of the stage among those of its group; other stages are answered as they are.
int GetDifficultyInGroupOf3();
int GetDifficultyInGroupOf5();
/// Whether that is one of the five that the tables of the tower and the canyon know.
inline bool HasDifficultyInGroupOf5() { return GetDifficultyInGroupOf5() >= 0 && GetDifficultyInGroupOf5() < 5; }

bool IsGhostMatchVariant11();
bool IsGhostMatchVariant12();

// Users who have asked for a vote kick.
void AddRoomUserNumber(int userNumber);
bool IsUserNumberNotListed(int userNumber);
