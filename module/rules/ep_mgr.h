// The books of a match: experience points (EP) and game points (GP) of each user. Both take the points of a round
// as provisional until the round is committed or discarded. Users are known by their user number; whoever isn't in a
// book gets nothing.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

/// What can earn or cost EP. The continued ones count kills, deaths or head shots in a row.
enum EPEvent : int {
    kEPLevelWin = 0,
    kEPLevelLose = 1,
    kEPLevelPlay = 2,
    kEPFirstPlace = 3,  ///< value: number of players, also for the next two
    kEPSecondPlace = 4,
    kEPThirdPlace = 5,
    kEPLose = 6,
    kEPRoundWin = 7,  ///< value: seconds that the round took
    kEPRoundLose = 8,
    kEPRoundPlay = 9,
    kEPRoundAlive = 10,
    kEPKillEnemy = 11,
    kEPKillEnemyCont2 = 12,  ///< up to 18 for eight kills
    kEPKillEnemyContOver4 = 19,
    kEPKilled = 20,
    kEPKilledCont2 = 21,
    kEPKilledCont3 = 22,
    kEPKilledContOver4 = 23,
    kEPHeadShot = 24,
    kEPHeadShotCont2 = 25,  ///< up to 31 for eight of them
    kEPHeadShotContOver4 = 32,
    kEPHeadShotKilled = 33,
    kEPHeadShotKilledCont2 = 34,
    kEPHeadShotKilledCont3 = 35,
    kEPHeadShotKilledContOver4 = 36,
    kEPOneShot2Kill = 37,
    kEPOneShot3Kill = 38,
    kEPOneShotOver4Kill = 39,
    kEPDoubleKill = 43,
    kEPTripleKill = 44,
    kEPMultiKill = 45,
    kEPKnifeKill = 46,
    kEPGrenadeKill = 47,
    kEPC4PickUp = 48,
    kEPC4Plant = 49,
    kEPC4Blow = 50,
    kEPC4Defuse = 51,
    kEPMVP = 52,
    kEPKillMyself = 53,
    kEPTeamKill = 54,
    kEPAbnormalTermination = 55,
    kEPAILevelClear = 56,  ///< for every user in the book, as kEPLevelWin in the AI modes
    kEPAIEvent57 = 57,
    kEPKillNpc = 58,
    kEPWeightedKill = 59,  ///< transformation modes
    kEPModeScore = 60,     ///< captain match and kings; value: the score
    kEPTagging61 = 61,
    kEPTagging62 = 62,
};

struct EPUserRecord {
    std::int32_t m_nUserNumber = -1;
    std::int32_t m_nCommittedEP = 0;  ///< from before this round
    std::int32_t m_nRoundEP = 0;
    std::int32_t m_nRunningEP = 0;  ///< committed, and everything since
    std::int32_t m_nBasicEP = 0;    ///< the part that counts toward the final reward
};

class CEPMgr {
public:
    void Clear() { m_Records.clear(); }
    void RegisterUser(int userNumber);  ///< starts him at 0, also when he is in the book
    void RestoreUserEP(int userNumber, int runningEP, int committedEP);

    /// Books the EP of one event. `index` chooses the kill bonus or the penalty for being killed. An AI-mode event for
    /// everybody takes -1 as user number.
    void CalcEventEP(int userNumber, int event, int value = 0, unsigned index = 0);

    void BeginRound();
    void CheckAbusingRoundEnd();  ///< cuts what was earned in a very short round
    void CommitRoundEP();
    void DiscardRoundEP();
    void ApplyRoundMVP(int userNumber);
    int GetLastRoundEarner() const;  ///< who has most EP of this round, of several the last; -1: nobody
    void LogRoundEP() const;

    int GetCommittedEP(int userNumber) const;
    int GetUserBasicEP(int userNumber) const;  ///< with the map's rate
    int LogUserEP(int userNumber);             ///< the user's final EP, also written to the log

    std::vector<EPUserRecord> m_Records;  ///< in the order of entry
    int m_nLevelPlays = 0;
};

/// The part of an event's EP that counts toward the basic EP.
int FilterBasicEP(int ep, int event);
/// Fewer points when the round took less than 15 s, in game types with sub zones.
void ScaleByRoundLimit(int& value);
void AppendEPLog(std::string_view text);

enum GPAward : int {
    kGPLevelWin = 0,
    kGPLevelLose = 1,
    kGPLevelPlay = 2,
    kGPRoundWin = 3,  ///< value: seconds that the round took, also for the next one
    kGPRoundLose = 4,
    kGPRoundPlay = 5,
    kGPKillEnemy = 6,
    kGPKilled = 7,
    kGPAILevelClear = 8,  ///< pays nothing
    kGPEscapeBonus = 9,
    kGPWeightedKill = 10,
};

struct GPUserRecord {
    std::int32_t m_nUserNumber = -1;
    std::int32_t m_nCommittedGP = 0;
    std::int32_t m_nRoundGP = 0;
    std::int32_t m_nRunningGP = 0;
};

class GPAwardTable {
public:
    void Clear() { m_Records.clear(); }
    void RegisterUser(int userNumber);
    void RestoreUserGP(int userNumber, int runningGP, int committedGP);
    void BeginRound();
    void CommitRoundGP();
    void DiscardRoundGP();
    int Get(int userNumber) const;  ///< running GP, never below 0
    int GetCommittedGP(int userNumber) const;

    std::vector<GPUserRecord> m_Records;
};

/// Books an award for a user and answers the amount. The team matters in the ghost matches.
int GetGPAward(int userNumber, int kind, std::uint8_t team = 0, int value = 0);
float GetAcquireGPBLRate();
