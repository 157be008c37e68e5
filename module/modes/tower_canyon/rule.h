// The frame of tower and canyon. Scripts say which monsters come in each level and where; once all of them are dead,
// the next level begins. The match is won after the last one, and lost when nobody can fight any more.
#pragma once

#include "modes/aimode/ai_mode_rule_ex.h"
#include "modes/aimode/match_end.h"
#include "modes/tower_canyon/boss_clear_box.h"
#include "modes/tower_canyon/boss_clear_rank.h"
#include "modes/tower_canyon/difficulty_grade.h"
#include "modes/tower_canyon/low_level_party.h"
#include "modes/tower_canyon/mission_clear_box.h"
#include "modes/tower_canyon/mission_clear_rank.h"
#include "modes/tower_canyon/player.h"
#include "script/ai_mode_records.h"

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

class AI3ServerObject;

/// A row of the scripts at work: its monsters come one after the other, or as many at once as may live.
struct AI3SpawnGroup {
    std::vector<int> m_Spawned;  ///< AI indices, also of the dead
    int m_nMaxAlive = 0;
    int m_nInterval = 0;  ///< seconds; 0: all at once
    int m_nPointGroup = 0;
    TimeController m_Timer;
    std::vector<const RespawnAIDataEx*> m_Waiting;  ///< the last one comes next; they belong to the rule's rows
};

/// What belongs to one match.
struct AI3Match {
    MatchEnd m_End;
    std::optional<float> m_fDefeatWait;  ///< seconds; while nobody can fight. Somebody may come back
    float m_fLoadWait = 0;               ///< seconds for which those who load have held up the defeat
    int m_nMaxRound = 0;                 ///< number of the last level
    bool m_bHasPlayed = false;           ///< a monster has come

    CAI3DifficultyGradeSystem m_Grades;
    CAI3BossClearRankSystem m_BossRanks;
    CAI3BossClearBoxSystem m_BossBoxes;
    CAI3MissionClearRankSystem m_MissionRanks;
    CAI3MissionClearBoxSystem m_MissionBoxes;
    CAI3LowLevelPartySystem m_LowLevelParty;

    std::vector<AI3SpawnGroup> m_LevelGroups;
    std::set<std::string> m_Missing;                    ///< what the log has named
    std::array<std::uint16_t, 8> m_anDefenceWeapons{};  ///< taken by the players, for the report
    std::uint32_t m_nMatchStart = 0;                    ///< clock, ms
    std::optional<std::uint32_t> m_nLastLevelStart;     ///< the same
    int m_nBalancedPlayers = 5;
    float m_fHealthRate = 1;  ///< of monsters, by the number of players
};

/// The level that is played is `RoomInfo::nAILevel` less 1: the counter is one ahead.
class CAI3Base_GameRule : public RuleOfMatch<CGameRule_AIModeEx, AI3Match> {
public:
    // --- The course of a match: rule.cpp

    const char* GetPlayerClass() override { return "CAI3Base_PlayerController"; }
    std::unique_ptr<AIServerObjectManager> CreateAIServerObjectManager() override;
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void OnGameStateBegin(int state) override;
    void OnGameStateEnd(int state) override;
    virtual void UpdateDuringState(float seconds) {}
    virtual std::uint32_t GetStateDuration() const;  ///< ms of the current game state, 0 once it is over

    // --- Levels: rule_levels.cpp

    virtual int GetMaxRound() = 0;   ///< of the scripts, 0 when they don't say
    virtual void UpdateLevel();      ///< while no game state runs: is it over?
    virtual bool IsLastLevelOver();  ///< also while the end is still waited for
    virtual void SetNextLevel();     ///< once the level's monsters are dead
    /// Prepares the level that the counter stands at, and answers its monsters. Without one the match is decided.
    std::optional<int> BeginLevel();
    void SendLevelEnd(int monsters, int kind) const;  ///< to all; kinds: GAMEPROTO_SC_LEVELEND
    static void SendEventScene(int scene);            ///< to all
    void ApplyAutoBalance();
    static void StartTimeLapse();  ///< slow motion
    static void StopTimeLapse();

    // --- Monsters: rule_spawn.cpp

    virtual bool IsSpawnFinished();  ///< all have come and are dead
    /// Forgets rows and point groups; the modes then ask their scripts.
    virtual void LoadRespawnData();
    /// Gets the rows of a level going, after a wait in milliseconds. Answers how many monsters they have.
    int PrepareLevelRespawnGroups(int level, std::uint32_t wait);
    virtual void AnnounceBossSpawn(const std::string& scriptClass, int kind) {}
    virtual void UpdateRespawnGroups(float seconds);
    virtual void ClearRespawnGroups();                            ///< whoever hasn't come yet stays away
    void SpawnAtGroupPoint(AI3ServerObject& monster, int group);  ///< at one of its respawn points

    // --- Players: rule_players.cpp

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType) override;
    void OnRespawned(CCharacter* character) override;
    void OnAI3Respawn(CCharacter* character) override;
    void OnAIModePlayerInit(int kind) override;
    void OnDefenceWeaponChoice(HCLIENT client, MessageReader message) override;
    void SendLoginInfo(HCLIENT client);  ///< null: to all, at the match's start
    static void RefreshWeaponsInHand();  ///< of all players
    static void CountBossKill();         ///< for every person

    // --- The end: rule_end.cpp

    void EndGame() override;  ///< once, and only when the match is decided, or waits for its defeat
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;  ///< everybody has left before its end
    void FillAI3GameEndRecord(GAMEPROTO_SS_GAMEEND& report);

    void ReportMissing(const std::string& what);  ///< of the level: the log names it once in a match

    std::string m_strMapName = "AI3_MapName";  ///< in script names

protected:
    /// Respawn points by group. The scripts name how many groups there are, and "<prefix>0" and so on.
    void ReadPointGroups(const std::string& countName, const std::string& prefix);

    // Of the level; they stay as long as the world.

    AI3RespawnDataScriptArray m_RespawnRows;
    std::map<int, std::vector<int>> m_PointGroups;

private:
    static void SendSelectDefenceWeaponInfo(int slot);
    int CountMonsters() const;
    bool UpdateGroup(std::size_t place);
    void SpawnNext(std::size_t place);
    void UpdateDefeat(std::span<const RespawnInfo> records, float seconds);
    void WritePlayTime(GAMEPROTO_SS_GAMEEND& report) const;
};

CAI3Base_GameRule* GetAI3Rule();  ///< null under any other rule
