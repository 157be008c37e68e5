// The tower: floor by floor down, with a boss on some, a lift between them, damage zones, and a bonus stage.
#pragma once

#include "modes/tower_canyon/rule.h"
#include "modes/tower_canyon/tower/bonus_stage.h"
#include "modes/tower_canyon/tower/damage_zones.h"
#include "modes/tower_canyon/tower/elevator.h"

enum TowerState : int {
    kStateBossDead = 7,
    kStateFloorChange = 8,
    kStateBonusStageStart = 9,
    kStateBonusStageEnd = 10,
    kStateDescent = 11,
};

/// What belongs to one match.
struct RiveRarivMatch {
    CAI3RiveRariv_BonusStageSystem m_BonusStage;
};

class CAI3RiveRariv_GameRule : public RuleOfMatch<CAI3Base_GameRule, RiveRarivMatch> {
public:
    CAI3RiveRariv_GameRule();

    const char* GetPlayerClass() override { return "CAI3RiveRariv_PlayerController"; }
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;

    void OnGameStateBegin(int state) override;
    void OnGameStateEnd(int state) override;
    void OnAIDeathMessage(HOBJECT sender, MessageReader message) override;
    void OnAINoticeMessage(HOBJECT sender, MessageReader message) override;

    int GetMaxRound() override;
    void SetNextLevel() override;
    void RoundClearPoint() override;
    bool IsPastMaxRound() override;  ///< bosses do more there

    void LoadRespawnData() override;
    bool IsSpawnFinished() override;
    void UpdateRespawnGroups(float seconds) override;
    void AnnounceBossSpawn(const std::string& scriptClass, int kind) override;

    // Of the level; they stay as long as the world.

    AI3RiveRarivElevatorSystem m_Elevator;
    AI3RiveRarivDamageZoneSystem m_DamageZones;

private:
    void StartBonusRound();
    void ChangeFloor();
    void OpenAmmoSupply() const;  ///< that of the lift's floor alone

    int m_nHardMaxRound = 0;
};
