// The defence maps: a party holds its core against rounds of monsters. This is BrokenStation, on which the rules of the
// other maps stand.
//
// A round ends when enough monsters are dead; a wait, and the next one begins. The match ends with the last round, or
// when the core has taken as much damage as it can bear.
#pragma once

#include "modes/aimode/ai_mode_rule_ex.h"
#include "modes/aimode/match_end.h"
#include "modes/defence/equip_managers.h"
#include "modes/defence/grades.h"
#include "modes/defence/start_points.h"
#include "modes/defence/way_points.h"
#include "script/ai_mode_records.h"

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

class AI2ClearRewardManager;
class AI2FarmingManager;
class AI2ServerObject;
class AI2ServerObjectManager;

/// What the scripts call the values of a map. A row's number follows its name.
struct AI2RuleKeys {
    std::string coreLimit = "AI2_NumofGameClearPoint";  ///< damage that loses the match
    std::string levelBreak = "AI2_LevelBreakTime";      ///< seconds, like the next one
    std::string gameEndWait = "AI2_WaitGameEndTime";
    std::string wayData = "AI2_MAP_WayData";
    std::string respawnCount = "AI2_RespawnCount", respawnRow = "AI2_RespawnData";
    std::string controlCount = "AI2_ControlCount", controlRow = "AI2_ControlData";
    std::string eventCount = "AI2_EventRespawnCount", eventRow = "AI2_EventRespawnData";
    std::string teamIndex = "_TeamIndex";  ///< behind the kind's name
    std::string clearPointFunction = "GetDefenceRoundClearPoint";
    std::string clearPoints = "AI2_RoundClearPoint";
    std::string gradeMap;  ///< in the names of the grades
};

/// What the core hears of itself.
enum CoreState : int { kCoreWhole = 0, kCoreFalls = 1, kCoreFallen = 2 };

/// What belongs to one match.
struct AI2Match {
    AI2Match();
    AI2Match(AI2Match&&) noexcept;
    AI2Match& operator=(AI2Match&&) noexcept;
    ~AI2Match();

    int m_nCoreDamage = 0;
    int m_nCoreLimit = 0;
    std::map<std::string, int> m_Kinds;  ///< class name to row of host table 22
    AI2GradeInfoTable m_Grades;
    std::unique_ptr<AI2FarmingManager> m_pFarming;          ///< may be null, like the next one
    std::unique_ptr<AI2ClearRewardManager> m_pClearReward;  ///< there from the room's order on

    // The round is `RoomInfo::nAILevel`, from 1 on.

    int m_nMaxRound = 0;
    std::vector<int> m_RoundGoals;  ///< kills that each round needs
    int m_nGoal = 0;
    int m_nProgress = 0;        ///< kills that count
    bool m_bRoundOver = false;  ///< it ends with the next update: deaths run inside hits
    bool m_bSpawnPaused = false;
    bool m_bRemovingAll = false;        ///< deaths don't count
    std::set<int> m_TeamsWithoutPoint;  ///< the log has named them
    int m_nTrooperLeaps = 0;            ///< each lands on another side of its goal

    MatchEnd m_End;
    float m_fEndTimer = 0;  ///< seconds since the match was decided
};

class CGameRuleAI2Mode : public RuleOfMatch<CGameRule_AIModeEx, AI2Match> {
public:
    CGameRuleAI2Mode();

    // --- The course of a match: rule.cpp

    const char* GetPlayerClass() override { return "CAI2PlayerController"; }
    const char* GetDropBoxHandlerClass() override { return "CAI2DropBoxHandler"; }
    std::unique_ptr<AIServerObjectManager> CreateAIServerObjectManager() override;
    void CreateSubSystems() override;
    void OnWorldStarting() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void OnClientExitWorldEx(HCLIENT client, std::uint8_t player) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots) override;
    void OnGameStateBegin(int state) override;
    void OnGameStateEnd(int state) override;
    virtual void BeginStartWait() { QueueGameState(kStateGameStart); }

    // --- Rounds: rule_rounds.cpp

    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnAIDeathMessage(HOBJECT sender, MessageReader message) override;
    void OnAINoticeMessage(HOBJECT sender, MessageReader message) override;
    void RoundClearPoint() override;
    virtual bool CountsAsKill(AI2ServerObject& monster);
    virtual void RoundEvent();  ///< when a round is about to begin
    virtual void SendRoundStart();
    virtual int GetRoundStartKindIndex(const std::string& kind) const;  ///< place in that message, -1 for none
    virtual void SendLevelEnd();
    virtual void AdvanceLevel();

    // --- The core: rule_core.cpp

    virtual void AddCoreDamage(HOBJECT sender, MessageReader message);
    virtual void OnDefenceCoreNotice(HOBJECT sender, MessageReader message);
    void RecoverCore(int amount);
    void RecoverPlayersHP(int amount);
    void SendGameScore(HCLIENT client);          ///< null: to all, as in the next two
    void SendClearMonsterCount(HCLIENT client);  ///< kills that each round still needs
    void SendTimerNotice(bool ended, HCLIENT client);
    void SendCoreState(int state);
    void NotifyCoreDamage(int damage);  ///< to the sub-systems

    // --- Monsters: rule_spawn.cpp

    virtual const AI2RuleKeys& GetKeys() const;
    virtual void ReadMaxRound();
    virtual void ReadRespawnTables();
    virtual void UpdateRespawnRows(float seconds);
    virtual void UpdateEventRespawns(float seconds);
    virtual bool CheckRespawnCondition(int type, float value) const;
    void CreateAIObject(const std::string& kind, const LTVector& position, const LTRotation& rotation,
                        HOBJECT aggressor, bool counted, int startNode) override;
    /// A monster of a known kind with its values, not placed yet; null for none. Without grades it is as in round 1.
    AI2ServerObject* PrepareMonster(const std::string& kind, bool graded);
    void QueueMonster(AI2ServerObject& monster);  ///< the last step: clients may hear of it
    void RemoveAllMonsters();                     ///< no death counts

    // --- The end: rule_end.cpp

    bool CheckGameOver() override;
    void DecideGame();                           ///< once it is over, for whoever has won
    virtual bool UpdateLevelEnd(float seconds);  ///< seconds since the match was decided; true once it is done
    virtual void FinishGame();
    void EndGame() override;
    void SendGameEnd();
    virtual void FillGameEnd(GAMEPROTO_SS_GAMEEND& report);  ///< what only these modes report
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
    virtual std::unique_ptr<AI2FarmingManager> CreateFarmingManager();
    virtual std::unique_ptr<AI2ClearRewardManager> CreateClearRewardManager();
    static HOBJECT GetHitOwner(HOBJECT attacker);  ///< the owner of a placed weapon, else the attacker
    void OfferFarmingKill(HOBJECT killer);

    std::string m_strMapName = "BrokenStation";  ///< in script names

    // Of the level; they stay as long as the world.

    HOBJECT m_hCore;       ///< the one that is defended
    HOBJECT m_hFirstCore;  ///< the level's
    AI2WayPointData m_WayPoints;
    AI2StartPointMgr m_StartPoints;

    EquipManagerList m_EquipManagers;  ///< those of the match

protected:
    using KindStep = std::function<void(const std::string& kind, int count)>;
    virtual void ForEachMonsterOf(int round, const KindStep& step) const;  ///< what its rows will send
    virtual const std::map<std::string, int>& GetKinds() const;            ///< of the map
    virtual bool IsCountedKind(const std::string& kind) const { return kind != "Crawler"; }
    std::uint8_t GetFarmingGrade() const;  ///< 0 to 2
    bool IsCoreLost() const;
    bool IsCleared() const;  ///< the last round was played to its end, and the core held
    void PayClearReward();   ///< once
    AI2ServerObjectManager* GetMonsters() const;

    int GetRound() const;               ///< from 1 on
    int GetRoundGoal(int round) const;  ///< 0 outside the match's rounds
    static void SendNumbers(MessageNumber number, std::initializer_list<int> values, HCLIENT client);  ///< null: to all
    virtual bool CanMoreCome() const;  ///< in this round, when no monster lives
    void UpdateSpawns(float seconds);  ///< whoever is due comes
    static void PlaceMonster(AI2ServerObject& monster, const MonsterPlace& place, int team);
    /// At a start point of the team, or of the kind's own with -1. Null when there is none to have.
    AI2ServerObject* SpawnFromRow(const std::string& kind, int team);

private:
    void BeginDefence();
    void BeginFarming();
    void BeginPlayers();  ///< free of damage in test rooms, and told of the match
    void NameUnknownRows() const;
    const AI2ControlData* FindControlRow(int number) const;  ///< null for none
    void EndRoundOfMonsters();

    std::vector<AI2RespawnData> m_RespawnRows;
    std::vector<AI2EventRespawnData> m_EventRows;
    ControlNameDataScriptArray m_ControlRows;
};
