// The round manager: it runs the rounds of a match from the room's settings to the end-of-match report, and keeps its
// books. One engine object for each world; everybody reaches it through g_pRoundMgr.
//
// The operations stand in the order of the source files that hold them.
#pragma once

#include "engine/object.h"
#include "rules/ep_mgr.h"
#include "rules/respawn_info.h"
#include "rules/round_result.h"
#include "rules/team_table.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <array>
#include <bitset>
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <vector>

class AccessoryEffects;
class AIBurrowSite;
class AIModeSupport;
class CCharacter;
class DamageSite;
class IRoundEndEvent;
struct DamageStruct;
struct GAMEPROTO_SC_ROUNDMVP;
struct GAMEPROTO_SS_GAMEEND;
struct RoomInfo;
namespace Event {
class EventChecker;
}

inline constexpr float kRoundUpdateInterval = 0.5f;  ///< seconds between two updates of the round manager
inline constexpr int kRewardPlayers = 10;            ///< that must have been there, for awards
inline constexpr float kTeamChangeLength = 18.0f;    ///< the pause in which the sides change, seconds

/// The bonus mission of an AI level. Slots 8 to 15 are the players of an AI match.
struct BonusLevel {
    enum Kind { ClearTargets = 1, HoldTarget = 2, StopPoints = 3 };

    int m_nSequence = 0;  ///< its place in the list, from 1
    int m_nLevel = 0;
    bool m_bActive = false;
    float m_fBaseTime = 0;  ///< seconds
    int m_nValue = 0;       ///< only passed on to the clients
    int m_nKind = 0;
    int m_nTargetId = 0;     ///< the kind of monster that counts
    int m_nTimerMode = 0;    ///< 0: the first countdown runs at once, else from the start notice on
    int m_nTargetsLeft = 0;  ///< to clear; or not 0 while the held target stands
    float m_fCountdown = 0;
    float m_fNoticeCountdown = 0;
    bool m_bStarted = false;
    bool m_bNoticeDone = false;
    bool m_bPeriodic = true;  ///< the clients hear the time again and again
    std::array<bool, 8> m_abAtStopPoint{};
    std::array<float, 8> m_afStopClock{};
    std::array<float, 8> m_afStopSeconds{};  ///< what each player has earned
    bool m_bPaidOut = false;
};

/// What an AI match reports beside its result.
struct AIMatchStats {
    struct Section {
        std::uint16_t m_nPlayers = 0;
        std::uint8_t m_nFunctionItems = 0;
        std::uint32_t m_nStart = 0, m_nStop = 0;  ///< milliseconds
    };

    std::array<Section, 2> m_Sections;  ///< kLevelBeforeBoss and kBossLevel
    std::uint16_t m_nLevelWeapons = 0;  ///< given out
    std::uint16_t m_nBiggestHit = 0;
    std::uint16_t m_nBiggestHitWeapon = 0;
    /// Milliseconds until the boss was below 70, 40 and 10 %, and the per cent he has left.
    std::array<std::uint32_t, 4> m_anBossHealth{};
};

/// How fast ghosts become visible and vanish again, in kGameTypeGhostElimination and kGameTypeGhostInjection.
struct GhostMatchSettings {
    std::array<float, 3> m_afRegainStep{4, 4, 4};
    std::array<float, 2> m_afDecayStep{1, 5};
    std::array<float, 3> m_afLevel{150, 250, 300};
    std::array<float, 6> m_afShotCost{3, 2, 10, 10, 10, 20};  ///< by "WeaponClass" 1 to 5, the first for all others
    std::array<float, 2> m_afShotThreshold{100, 200};
    std::array<float, 2> m_afShotDecayDelay{3, 5};
    std::array<float, 2> m_afShotDecayInterval{1, 1};
    std::array<float, 2> m_afShotDecayAmount{10, 5};
};

/// What belongs to one round. Each start of a round begins with a new one. Times are seconds.
struct RoundState {
    bool m_bRoundStarted = false;  ///< between start and end
    bool m_bCountedRound = false;  ///< it counts for the match
    bool m_bResumedRound = false;  ///< it goes on from another server
    float m_fRoundTimeLeft = -1;   ///< -1: no limit
    float m_fRoundPlayTime = 0;    ///< stops with the round clock
    float m_fRoundPlayTime2 = 0;   ///< the same, but modes set it to 0 at each level
    float m_fRoundTotalTime = 0;   ///< never stops during a round
    float m_fRoundStartTime = 0;   ///< engine time
    float m_fRoundTimeLimit = 0;
    float m_fFreezeTimeLeft = 0;        ///< at its start nobody moves. How long each may buy: RespawnInfo
    bool m_bRoundClockStopped = false;  ///< time played stands still
    bool m_bRoundClockPaused = false;   ///< time left stands still
    int m_iLastSentSecond = 0;
    bool m_bTimeLeftSent = false;
    float m_fTimeSyncTimer = 0;
    float m_fSpecialRoundTimer = 0;  ///< when the level weapon goes, 0 for none
    bool m_bTutorialEnded = false;
    bool m_bNoEndGameLogged = false;
    std::vector<int> m_RespawnedUsers;  ///< user numbers of those who have spawned in it

    int m_nFirstKillState = 0;  ///< kills in this round: 0, 1, 2 for more
    RoundResult m_LastResult;
    std::uint8_t m_nRoundWinner = kNoTeam;  ///< as the rule left it
    std::array<RoundAward, 3> m_RoundAwards;

    bool m_bDecisionVote = false;  ///< the players vote on the end of the round
    bool m_bDecisionReached = false;
    std::bitset<kMaxPlayers> m_DecisionVotes;

    // Time without death.

    enum class NoDeathState { None, Countdown, Running };  ///< during the countdown nobody takes damage
    NoDeathState m_nNoDeathState = NoDeathState::None;
    float m_fNoDeathOffset = 0;  ///< how far before the goal it begins: kills or seconds
    float m_fNoDeathCountdown = 0;
    float m_fNoDeathLength = 0;  ///< what the countdown started from
    bool m_bAllRespawned = false;
    bool m_bNoDeathNoticeSent = false;

    // Transformation matches.

    float m_fNanoCountdown = 0;  ///< until the mutants are chosen
    bool m_bNanoExtraTime = false;
    bool m_bSpecialNano = false;  ///< a nano of kind 16 to 24 or 31 to 33 is in play

    // AI matches.

    std::vector<std::unique_ptr<BonusLevel>> m_BonusLevels;
    BonusLevel* m_pBonusLevel = nullptr;  ///< the current one
    float m_fStopPointTime = 0;           ///< engine time of the last look at the stop points

    struct Bombing {
        float m_fAccumulated = 0;
        float m_fLastTime = 0;  ///< engine time
        float m_fInterval = 10;
        float m_fFirstDelay = 5;
        int m_nDone = 0;
    } m_Bombing;

    struct CutScene {
        std::uint8_t m_nKind = 0;  ///< 0 for none
        float m_fLength = 0;
        float m_fElapsed = 0;
        float m_fLastTime = 0;
    } m_CutScene;
};

/// What belongs to one match. Each room begins with a new one.
struct MatchState {
    std::int16_t m_iCurrentRoundNum = 0;  ///< finished rounds
    bool m_bEverybodyReady = false;
    bool m_bForceEndAtLimit = false;  ///< the match is settled
    bool m_bDeathMilestoneSent = false;
    int m_nGameEndReason = 0;  ///< 0 decided, 1 by the clock, 2 too few players, 3 void
    std::uint8_t m_nGameWinner = kNoTeam;
    std::shared_ptr<GAMEPROTO_SS_GAMEEND> m_pGameEndReport;  ///< as the clients got it, null before
    float m_fMatchPlayTime = 0;                              ///< played in finished rounds, seconds
    float m_fWaitTimeLeftBetweenRounds = 0;
    int m_nRoomMaxConnectUser = 0;  ///< most players present
    int m_nHostKeyCounter = 0;      ///< updates since `m_nHostKey` was drawn
    std::array<int, kRoundEndReasons> m_anRoundEndReasons{};
    int m_nAceUser = -1;
    int m_nTopEscapeUser = -1;
    std::uint8_t m_nDecidingKiller = kNoPlayer;
    std::uint8_t m_nFirstKiller = kNoPlayer;
    int m_nTM2DrawCount = 0;
    std::map<int, std::int8_t> m_RequestCounts;  ///< VVIP scans by user number

    // The books.

    CRoundTeamTable m_TeamTable;
    CEPMgr m_EPMgr;
    GPAwardTable m_GPAwardTable;
    std::array<RespawnInfo, kMaxPlayers> m_RespawnInfo;

    // The change of sides, once a match.

    bool m_bTeamsChanged = false;
    bool m_bTeamChange = false;  ///< the pause is running
    bool m_bTeamChangeRoundStarted = false;
    float m_fTeamChangeTime = 0;
    float m_fRoundTimeOverride = 0;  ///< the length of every round after it

    // Ghost matches.

    GhostMatchSettings m_GhostMatch;
    /// Rounds of kGameTypeGhostElimination: team 0 by elimination and by time, team 1 the same, draws.
    std::array<std::uint8_t, 5> m_anGhostRounds{};

    // AI matches.

    bool m_bGameStateRunning = false;         ///< no patterns are spawned meanwhile
    bool m_bDropGoal = false;                 ///< drop objects may break at this level
    bool m_bDropBroken = false;               ///< they are broken, which ends it
    int m_nBurrowLimit = 30;                  ///< monsters that burrows may call in a round
    std::uint16_t m_anSectionDeaths[2] = {};  ///< players' deaths at kLevelBeforeBoss and kBossLevel
    std::array<std::uint16_t, 3> m_anAIStatCounter{};
    AIMatchStats m_AIStats;
    int m_nAIResultFlags = 0;
    int m_nAIResultValue = 0;
    std::uint32_t m_nSectionLimit = 420;  ///< seconds that must be left for a good result
};

class CRoundMgr : public BaseClass, public MatchState, public RoundState {
public:
    // round_mgr.cpp: the object, its update, the set-up for a room.

    CRoundMgr();
    ~CRoundMgr() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    /// Shows the message to the rule and then to the round-end event, whose answer counts.
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    void Update();
    void InitMatch(RoomInfo& room);
    void SetRoundEndChecker(std::shared_ptr<Event::EventChecker> checker);
    bool IsUserNotListed(std::uint8_t slot) const;  ///< he hasn't spawned in this round
    void RecordRespawnedUser(std::uint8_t slot);

    // Level objects enter by themselves. They are kept as handles, and whoever is gone is skipped.
    void AddAmmoSupplySite(HOBJECT site);
    void RegisterBurrowSite(HOBJECT site);
    void RegisterDamageSite(HOBJECT site);
    void RegisterRoundStartObject(HOBJECT object);

    // round_records.cpp: state of the round, respawn times, votes, small counts.

    bool GetRoundInProgressFlag() const { return m_bRoundStarted; }
    bool IsBetweenRounds() const { return !m_bRoundStarted; }
    bool IsRoundInProgressForRule() const;                                              ///< as the game rule sees it
    bool IsTimedPhaseOver() const { return m_nNoDeathState == NoDeathState::Running; }  ///< fatal hits don't kill
    bool IsGameOver() const;
    bool CanPlayCountedRound() const;
    bool CheckRoundEnd();  ///< ends the round if it is over; call it after anything that may end one
    bool SetEverybodyReady(bool ready);
    void SetHostExitReqSent() { m_bHostExitReqSent = true; }
    void SetRoundEndEvent(IRoundEndEvent* event);  ///< null changes nothing

    void SetRoundTime(float seconds);
    void StartRoundTimer(float seconds);
    /// Whole seconds of the match that were PLAYED since a time of the match clock.
    std::int16_t GetRoundTimeLeft(float since) const;
    float GetMatchTime() const { return m_fMatchPlayTime + m_fRoundPlayTime; }

    RespawnInfo* GetRespawnInfo(std::uint8_t slot) {
        return slot < m_RespawnInfo.size() ? &m_RespawnInfo[slot] : nullptr;
    }
    float GetTimeToRespawn(std::uint8_t slot) const {
        return slot < m_RespawnInfo.size() ? m_RespawnInfo[slot].m_fTimeToRespawn : kNoRespawn;
    }
    float GetBuyTimeLeft(std::uint8_t slot) const {
        return slot < m_RespawnInfo.size() ? m_RespawnInfo[slot].m_fBuyTimeLeft : 0;
    }
    /// How SetTimeToRespawn takes its seconds. The first two only say who calls.
    enum RespawnTimeFlag : std::uint8_t { kRespawnTimeNano = 1, kRespawnTimeFixed = 2, kRespawnTimeWithItems = 4 };
    void SetTimeToRespawn(std::uint8_t slot, float seconds, std::uint8_t flags);
    void AddTimeToRespawn(std::uint8_t slot, float seconds);  ///< unless none is due
    void SetRespawnSlotState(std::uint8_t reviver, std::uint8_t slot);

    void StartDecisionVote();
    void AddDecisionVote(std::uint8_t slot);  ///< one vote for each slot
    void CheckDecisionVote();                 ///< has more than half of the players voted

    void CountRoundEndReason(RoundEndReason reason);
    int GetRoundEndReasonCount(RoundEndReason reason) const;
    int CountPresentCharacters() const;
    int CountPresentUsers() const;  ///< without observers
    int CountFlaggedUsers() const;  ///< observers
    int CountTeamMembers(std::uint8_t team) const;
    void CountLivingByGhostFlag(int& ghosts, int& others) const;
    bool CountLivingSides(int& ghosts, int& others) const;  ///< true when somebody isn't alive
    void CountFiveKillSurvivors();
    bool HasRewardQuorum();
    void SetSyncValue173(int userNumber);  ///< announces another ace

    int GetRequestCount(int userNumber) const;  ///< VVIP scans
    void AddRequestCount(int userNumber);

    void NotifyCharactersRoundEnd();
    void RespawnAllOnce();
    void ClearPlayersTimedValue();
    void RunPositionChecks();

    float GetGhostRegainStep(int index) const { return m_GhostMatch.m_afRegainStep[index]; }
    float GetGhostDecayStep(int index) const { return m_GhostMatch.m_afDecayStep[index]; }
    float GetGhostLevel(int index) const { return m_GhostMatch.m_afLevel[index]; }
    float GetShotCost(int weaponClass) const {
        return m_GhostMatch.m_afShotCost[weaponClass >= 1 && weaponClass <= 5 ? weaponClass : 0];
    }
    float GetShotThreshold(int index) const { return m_GhostMatch.m_afShotThreshold[index]; }
    float GetShotDecayDelay(int state) const { return m_GhostMatch.m_afShotDecayDelay[state]; }
    float GetShotDecayInterval(int state) const { return m_GhostMatch.m_afShotDecayInterval[state]; }
    float GetShotDecayAmount(int state) const { return m_GhostMatch.m_afShotDecayAmount[state]; }

    // round_start.cpp

    void StartRound();
    void PlaceWeaponSpots();
    void NotifyRegisteredObjectsRoundStart();
    void NotifyRegisteredObjectsOfPlayer(HOBJECT player);

    // round_between.cpp

    void UpdateBetweenRounds();

    // round_update.cpp

    void UpdateRound();
    void UpdateRespawns();  ///< what GameRule::UpdateRespawn does unless a mode replaces it
    void OnPlayerEnteredWorld(std::uint8_t slot);

    // round_end.cpp

    void EndRound(RoundResult result);
    void AccumulateRoundStatistics();

    // round_awards.cpp: the MVP and the awards of a round. A result is taken as the rule left it.

    void SelectRoundMVP(const RoundResult& result);
    bool AwardRoundEPTeam(const RoundResult& result);  ///< true: there is no round MVP beside the awards
    void AwardRoundEPDeathMatch();
    void FillRoundAwardsTeam();
    void FillRoundAwardsDeathMatch();
    void PickThirdAwardTeam();

    // award_pickers.cpp. Each picker answers whether it has given the award.

    bool IsOnWinningTeam(const CCharacter* character) const;
    bool AwardBombPlanter(RoundAward& award);
    bool AwardBombDefuser(RoundAward& award);
    bool AwardLowHealthSurvivor(RoundAward& award);
    bool AwardSoleHolder(RoundAward& award, std::span<CCharacter* const> characters, int best, AwardKind kind);
    bool PickTieBreakByCounterD(std::span<CCharacter* const> characters, int& userNumber);
    /// False when all have the same number of kills.
    bool FindTopKiller(std::span<CCharacter* const> characters, int& userNumber) const;
    void CountAwardWon(const RoundAward& award);
    void CountAwardKind(CCharacter* character, AwardKind kind);

    // mode_setup.cpp: values that a mode reads from the host tables. False: a table is missing.

    void LoadGhostMatchSettings();
    bool SetupNanoRoomDefaults();
    bool SetupNano3Room();
    bool SetupZeda4Room();
    bool SetupAIModeRoom();

    // mvp.cpp. `winner` is the winning team; each answers whether an MVP was announced.

    bool IsRoundMvpOn();
    bool SendRoundMvpBestKiller(std::uint8_t winner);
    bool SendRoundMvpBestInfection(std::uint8_t winner);
    bool SendRoundMvpLastOneMan(std::uint8_t winner);
    bool SendRoundMvpBestDamage(std::uint8_t winner);  ///< otherwise it says that there is none
    bool SendRoundMvpNothingIfIdle();
    void SendRoundMvpNothing();
    void FillRoundMvpPlayerBlocks(GAMEPROTO_SC_ROUNDMVP& message);
    bool PickRoundMVPDefault(const RoundResult& result);  ///< best killer, else best damage

    // resume.cpp: a match that goes on from another server.

    void ResumeRound();

    // round_notices.cpp: notices to the clients, the decision of the match, the change of sides.

    void SendRoundTime();
    void RestartRoundTimer(float seconds);  ///< StartRoundTimer, and the clients hear of it
    void SendCurrentRound(HCLIENT client);  ///< null for all clients, also in the next one
    void SendTM2DrawCount(HCLIENT client);
    void SendHostKey(HCLIENT client);
    void CheckMatchDecided(bool& roundOver, RoundResult& result);
    void AwardMatchEndEPGP(std::uint8_t winner);
    void SendVVIPTeamGameEnd();
    void StartEscapeSecondPhase();  ///< the sides change
    void UpdateTopEscapeUser();
    void LogNoEndGame();
    void CheckDeathMilestone();

    // ai_match.cpp: matches against monsters.

    std::uint16_t& GetAIStatCounterA() { return m_anAIStatCounter[0]; }  ///< players who came in
    std::uint16_t& GetAIStatCounterB() { return m_anAIStatCounter[1]; }  ///< revive items used
    std::uint16_t& GetAIStatCounterC() { return m_anAIStatCounter[2]; }  ///< function items requested
    void StartStopwatchA();
    void StopStopwatchA();
    void StartStopwatchB();
    void StopStopwatchB();
    void RecordBossHealthMarks(int percent);
    void RecordBiggestHit(float damage, std::uint16_t weaponId);
    void ClearAIStats();
    void ForwardToAIModeEvent(CCharacter* owner, int bossDamage, int score);  ///< an air strike
    void StartCutSceneTimer(std::uint8_t kind, float seconds);
    void CountFunctionItemUse();
    void RecordAIResult();
    void SendEndFALCustomTime();
    void UpdateCutSceneTimer();
    void SendReviveCountdowns(HCLIENT client);

    // ai_bonus.cpp: their bonus rounds, with bombs and timers.

    void LoadBonusLevels();
    BonusLevel* FindPendingBonusLevel(int level);  ///< and makes it the current one
    bool IsBonusLevelDone(int level) const;
    void UpdateBonusRoundBombing();
    void OnBonusBombingBoom(MessageReader message);
    void UpdateBonusStopPoints();
    void ResetBonusStopPoint(std::uint8_t slot, HCLIENT client);
    void SendBonusTimeLeft(bool flagA, bool flagB, bool flagC);
    void ResetBonusTimers();

    // map_sites.cpp: supply, damage and burrow sites.

    /// Tells a victim with such an accessory who has hit him. Changes no damage.
    void FilterTeamDamage(HOBJECT victim, HOBJECT attacker, int damageTaken, const DamageStruct& damage);
    void SendVVIPAccessoryBuff(HOBJECT victim, HOBJECT attacker, const DamageStruct& damage);
    void SetAllAmmoSupplySitesActive(bool active);
    void SetAmmoSupplySiteActive(int index, bool active);
    DamageSite* FindDamageSite(HOBJECT object);

    // entry_exit.cpp

    bool AddPlayer(std::uint8_t slot, CCharacter* character, std::uint8_t team, bool observer);
    bool RemovePlayer(std::uint8_t slot);
    void EndEmptyMatch();  ///< the last human player has left

    // deaths.cpp

    /// True when this death reaches the kill goal. The killer is kNoPlayer when there is none.
    bool OnPlayerDie(std::uint8_t victim, std::uint8_t killer, int damageType);
    bool OnNoDeathKill(std::uint8_t victim, std::uint8_t killer);
    void SetNanoRespawnTime(std::uint8_t slot, float seconds);
    void AdvanceFirstKillState();

    // no_death.cpp: the time at the end of a round in which nobody dies, on maps of kMapKindNoDeathTime.

    void InitNoDeathTime();
    void SendNoDeathNotify(bool byClock);
    void StartNoDeathCountdown(bool late, HCLIENT client);  ///< `late` tells one client about a running one
    void SendNoDeathTimeNotice(HCLIENT client);
    void BeginNoDeathTime();

    // nano_countdown.cpp: choosing mutants and heroes.

    void UpdateNanoCountdown();
    void SelectZeda4Hero(int transformed);
    void SelectNano3Hero();
    enum PickFlag { kPickLiving = 2, kPickHuman = 4, kPickNotSkipped = 8, kPickWeighted = 16 };
    std::uint8_t PickRandomSlots(int flags, std::span<const std::uint8_t> skipped = {});  ///< kNoPlayer for none

    // round_end_bomb.cpp: the bomb, one object for each world.

    void SetupC4Models(int gameType);
    void RemoveC4Object();

    // game_end.cpp

    /// Ends the match and reports it. The best player is marked when his user number is one of the two.
    void OnGameEnd(int userNumberA = -1, int userNumberB = -1);
    void SendPlayerGameEnd(std::uint8_t slot);  ///< his own result screen, in matches against monsters
    CCharacter* OnPlayerGameEnd(std::uint8_t slot);

    // What belongs to the world. A round and a match have records of their own: RoundState and MatchState.

    int m_nGameType = 0;       ///< the shell writes it
    bool m_bGameEnded = true;  ///< no match is running. The report to the server application sets it
    bool m_bGameEndAlreadySent = false;
    bool m_bHostExitReqSent = false;  ///< the host leaves: no player damage, no new monsters, no game end to clients
    bool m_bNoForceEnd = false;       ///< no round end and no forced game end
    std::uint8_t m_nHostKey = 0;      ///< the seed of check bytes. Redrawn about every 31 s: read it at each send
    std::unique_ptr<AccessoryEffects> m_AccessoryEffects;  ///< one for all slots
    std::shared_ptr<AIModeSupport> m_pAIModeSystem;        ///< nobody shares it: this lets its class stay unknown here

    // What decides rounds, and the level's objects.

    IRoundEndEvent* m_pRoundEndEvent = nullptr;            ///< all events live as long as the module
    std::shared_ptr<Event::EventChecker> m_pEventChecker;  ///< holds the room's round-end checker under 0
    std::vector<HOBJECT> m_RoundStartObjects;
    std::vector<HOBJECT> m_AmmoSupplySites;
    std::vector<HOBJECT> m_BurrowSites;
    std::vector<HOBJECT> m_DamageSites;
};

// round_records.cpp

bool IsRoundWinType();                  ///< the room counts won rounds
void GetModeRoundTime(float& seconds);  ///< 240 s in a team death match, else no change

// mode_setup.cpp

int GetNanoBaseForm(int form);

// mvp.cpp

bool IsRoundMvpCandidate(std::uint8_t slot, std::uint8_t winner, const CCharacter* character);

// ai_bonus.cpp

int GetBonusRowRatio(int level);

// map_sites.cpp

bool IsObjectInAmmoSupplySite(HOBJECT object);

class BurrowSite {
public:
    /// The site with that index when the object is inside, else null.
    static AIBurrowSite* IsObjectSite(HOBJECT object, int burrowIndex);
};
