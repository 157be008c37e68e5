// What the rules of the maps Shipyard and BattleShip do alike.
//
// The script lists which monsters come in a round, in lists by priority: a list begins when all of the one before are
// dead. A round's end, the next one's start and the bonus round before the last round are timed waits. A map says what
// it is called in the scripts and which monsters it has (`AI2MapTraits`), and replaces single steps.
#pragma once

#include "modes/defence/rule.h"

#include <array>
#include <cstdint>
#include <set>
#include <string>
#include <vector>

class CAI2PlayerController;
struct MonsterDiedMessage;

/// The waits beside those of `GameState`. The two before the bonus round are `AI2MapTraits`.
enum DefenceState : int {
    kStateStageChange = 16,
    kStateRoundClear = 17,
    kStateRoundStart = 18,
    kStateBonusEnd = 21,
    kStateCoinPayout = 22,
};

struct AI2MapKind {
    std::string name;
    int row = 0;       ///< of host table 22
    int counter = -1;  ///< place in the message of a round's start, -1 for none
};

/// What differs between the maps.
struct AI2MapTraits {
    std::string scriptName;  ///< "Shipyard" in Shipyard_SetRespawnData and others
    std::string maxRound;    ///< "SHIPYARD_AI2_MAXROUND", before _EASY and _NOMAL
    std::string coreLimit;
    std::string gradeName;  ///< in the names of the grades, may be empty
    int bonusStart = 0;     ///< the state that makes the bonus round ready, and the last seconds before it
    int bonusCountdown = 0;
    std::vector<AI2MapKind> kinds;
};

struct AI2SpawnRow : RespawnData {
    int m_nNumber = -1;  ///< of its row; its monsters remember that
};

/// The players shoot what they can in a given time, and the share brings up to three rewards.
struct AI2BonusRound {
    enum Reward : int { kHealth, kAttack, kCore };

    int m_nRound = -1;       ///< before which round it is played; -1: never
    float m_fTimeLeft = 60;  ///< seconds
    int m_nTarget = 0;       ///< kills that count as 100 percent
    int m_nKills = 0;
    std::array<float, 3> m_fThresholds{50, 70, 90};  ///< percent, by reward
    bool m_bEnding = false;                          ///< its last states are queued
    bool m_bDone = false;
    bool m_bAttackPending = false;  ///< earned, and begins in the last round

    bool HasEarned(Reward reward) const { return m_nTarget > 0 && GetShare() >= m_fThresholds[reward]; }
    int GetGrade() const { return HasEarned(kHealth) + HasEarned(kAttack) + HasEarned(kCore); }

private:
    float GetShare() const { return static_cast<float>(m_nKills) / static_cast<float>(m_nTarget) * 100; }
};

/// What belongs to one match.
struct AI2ExMatch {
    static constexpr int kPriorities = 20;

    RespawnDataScriptArray m_SpawnRows;                              ///< of all rounds
    std::array<std::vector<AI2SpawnRow>, kPriorities> m_SpawnLists;  ///< of this round, by priority
    int m_nSpawnCursor = 0;                                          ///< the list whose turn it is
    RespawnTeamindexScriptArray m_TeamIndices;
    AI2BonusRound m_Bonus;

    bool m_bBossKilled = false;       ///< what follows waits for the next update
    std::uint32_t m_nBossSpawn = 0;   ///< clock, ms
    std::uint32_t m_nBossTime = 0;    ///< seconds from there to the boss's death
    std::set<std::string> m_Unknown;  ///< kinds that the log has named
};

class CGameRuleAI2ModeEx : public RuleOfMatch<CGameRuleAI2Mode, AI2ExMatch> {
public:
    // --- The course of a match: rule_ex.cpp

    void Update(float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void BeginStartWait() override;
    void OnGameStateBegin(int state) override;
    void OnGameStateEnd(int state) override;
    virtual float BeginStep(int state);  ///< answers how long the state lasts, seconds; 0: no longer than this call
    virtual void EndStep(int state);
    virtual float GetOpeningWait();           ///< seconds before the first round
    virtual void ClearRound();                ///< all monsters go, and the players are paid
    virtual void OnNextRound() {}             ///< the round counts up; a state queued here comes before it
    virtual void StartRound();                ///< its rows are filled in
    virtual void UpdateRound(float seconds);  ///< each frame while nobody has won, also during the waits
    void OnAIDeathMessage(HOBJECT sender, MessageReader message) override;
    virtual bool PaysFarming(AI2ServerObject& monster);  ///< does its killer draw for an item
    virtual void OnBossKilled();                         ///< in the next update. The match is won
    void SendRoundStart() override;
    void SendRoundEnd();
    void SendBreakIntoInfo();  ///< to all: how far the round is

    // --- Monsters: rule_ex_spawn.cpp

    const AI2RuleKeys& GetKeys() const override { return m_Keys; }
    void ReadMaxRound() override;
    void ReadRespawnTables() override;
    void RoundEvent() override;
    int GetRoundStartKindIndex(const std::string& kind) const override;
    void UpdateRespawnRows(float seconds) override;
    void BuildSpawnLists(int round);
    int PickRespawnEntry(const RespawnData& row) const;  ///< -1 when nothing of it can come
    bool SpawnMonster(const AI2SpawnRow& row, const std::string& kind);
    void OnRespawnedMonsterGone(const AI2ServerObject& monster);
    /// It waits outside the level until the caller places it. Null when there is none to have.
    AI2ServerObject* CreateParkedMonster(const std::string& kind, const LTVector& direction);

    // --- The bonus round: rule_ex_bonus.cpp

    virtual bool IsBonusRoundActive() const;       ///< from the end of the round before to its own end
    virtual void ReadBonusTuning();                ///< with the rows of the match
    virtual void PrepareBonusRound() {}            ///< sets `m_Bonus.m_nTarget`
    virtual void UpdateBonusRound(float seconds);  ///< each frame while it is played
    virtual bool IsBonusRoundOver() const;         ///< time or monsters are gone
    virtual void OnBonusDeath(AI2ServerObject& monster, const MonsterDiedMessage& death) {}
    virtual void EndBonusRound();  ///< queues what follows, once
    void AddBonusKill();           ///< and all see it
    void StartAttackBonus();       ///< if it was earned, once
    void SetAttackBonusAll(bool on, float seconds, float ratio);
    void SendBonusState(HCLIENT client);  ///< time, thresholds and kills; null: to all
    void SendBonusCountdown(float seconds, HCLIENT client);
    void PrepareBonusRoundPlayer(CAI2PlayerController& player);  ///< he gets the lightning rod in hand

    // --- The end: rule_ex_end.cpp

    void EndGame() override;  ///< each frame, until the report is out
    virtual void BeginDefeat();
    void EndGameVictory();
    void FinishGame() override;
    std::unique_ptr<AI2FarmingManager> CreateFarmingManager() override;

protected:
    void SetMap(const std::string& mapName, AI2MapTraits traits);  ///< in the constructor of the map's rule
    void ForEachMonsterOf(int round, const KindStep& step) const override;
    const std::map<std::string, int>& GetKinds() const override { return m_KindRows; }
    bool CanMoreCome() const override;
    int GetTeamIndex(const std::string& kind) const;  ///< of the start points at which it comes

private:
    void QueueRoundStart();  ///< or that of the bonus round before it
    void BeginBonusRound();
    void FinishBonusRound();
    void PayBonusRewards();
    void ReadAttackBonus(float& seconds, float& ratio) const;
    void SendBonusThresholds(HCLIENT client);
    void SendBonusTimer(HCLIENT client);
    void SendBonusKills(HCLIENT client);
    bool IsRowDone(const RespawnData& row) const;
    void UpdateRow(AI2SpawnRow& row, float seconds);

    AI2MapTraits m_Traits;
    std::map<std::string, int> m_KindRows;  ///< of the traits
    AI2RuleKeys m_Keys;
};
