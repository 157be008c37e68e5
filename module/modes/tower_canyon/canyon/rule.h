// The canyon: a party crosses it stage by stage, with missions, wall cores to hold, and two bosses. A stage ends by its
// mission, by the death of its monsters or of its boss. The last stage is played in the two hardest difficulties only.
#pragma once

#include "ai/level/event_volume.h"
#include "modes/tower_canyon/canyon/missions.h"
#include "modes/tower_canyon/rule.h"

class AI3JumpStand;

/// How the stages follow one another.
enum CanyonState : int {
    kStateMonstersDead = 4,
    kStateBossStage = 5,
    kStateBossKilled = 7,  ///< in slow motion
    kStateNextStage = 12,
    kStateResults = 13,
    kStateCoresLost = 14,
    kStateFinalResults = 15,
};

/// What belongs to one match.
struct DezivIdovurMatch {
    /// A player will come back further on.
    struct PendingMapPoint {
        int m_nPlayer = 0;  ///< slot
        int m_nMapPoint = 0;
        float m_fTimeLeft = 0;  ///< seconds
    };

    CAI3DezivIdovurMissionMgr m_Missions;
    int m_nMapPoint = 0;  ///< the last one that somebody has got, for those who come later
    std::vector<PendingMapPoint> m_PendingMapPoints;
    std::set<std::size_t> m_TimedStands;  ///< whose time runs already or has run, by place in the scripts' list
    bool m_bBossKilled = false;
    TimeController m_RankTimer;  ///< until the clients hear of the ranks
};

class CAI3DezivIdovur_GameRule : public RuleOfMatch<CAI3Base_GameRule, DezivIdovurMatch> {
public:
    static constexpr int kLastMapPoint = 4;

    CAI3DezivIdovur_GameRule();

    // --- The course of a match: rule.cpp

    const char* GetPlayerClass() override { return "CAI3DezivIdovur_PlayerController"; }
    void CreateSubSystems() override;
    void OnWorldStarting() override;
    void LoadRespawnData() override;
    int GetMaxRound() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void StartMatch() override;
    void OnAllPlayerRespawned() override;
    void Update(float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    bool IsWon() const;  ///< the last boss is dead

    // --- Stages: stages.cpp

    void SetNextLevel() override;
    void UpdateLevel() override;
    bool IsLastLevelOver() override;
    void UpdateDuringState(float seconds) override { UpdateRespawnGroups(seconds); }
    std::uint32_t GetStateDuration() const override { return 1000; }
    void OnGameStateBegin(int state) override;
    void OnGameStateEnd(int state) override;
    void RoundClearPoint() override;
    void AnnounceBossSpawn(const std::string& scriptClass, int kind) override;

    // --- What happens in the level: events.cpp

    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnAIDeathMessage(HOBJECT sender, MessageReader message) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

private:
    void CheckLevel();
    AI3JumpStand* FindStand(int number) const;  ///< the first one with it; null for none

    int GetStage() const;  ///< 1 to 4; 0 before the first one
    bool IsStageRunning() const;
    bool HasNextStage() const;
    int GetStageResult();  ///< the state that ends the stage, `kNoGameState` while it goes on
    void BeginNextStage();
    void WarpPlayers();
    void RankMission();

    void UpdateMapPoints(float seconds);
    void TakeMapPoint(int player, int point);
    void OnVolumeEntered(int player, int volume);
    void OnWallCoreGone(int kind);
    void CheckCoresHealth();
    void OnC4Request(HCLIENT client, MessageReader message, int number);
    void OnJumpStandRequest(HCLIENT client, MessageReader message, bool starts);

    // Of the level; they stay as long as the world.

    AI3EventVolumeRegistry m_EventVolumes;
    AI3FatalCantonStartPointScriptArray m_StartPoints;  ///< map points by event volume
    AI3FatalCantonJumpStandScriptArray m_StandRows;
};
