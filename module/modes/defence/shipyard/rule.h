// The rule of the Shipyard map. In the middle of the match the players fall back to a second core, and before the last
// round drones fly over the yard. One player at a time can ride the tower that the core carries.
#pragma once

#include "modes/aimode/defence_codes.h"
#include "modes/defence/level/stage_doors.h"
#include "modes/defence/rule_ex.h"

#include <map>
#include <vector>

class CShipyard_AI2PlayerController;

// What the shop has here.

inline constexpr int kSentryGrades = 4;  ///< with a code of their own
constexpr bool IsShipyardUpgrade(int category) {
    return IsShopUpgrade(category) &&
           (category < kShopSentryUpgrade + kSentryGrades || category >= kShopLastSentryUpgrade);
}

/// What belongs to one match.
struct ShipyardMatch {
    int m_nStageRound = 0;        ///< before which the stage changes, the second one at the earliest
    bool m_bCoreChanged = false;  ///< the second stage is played
    bool m_bTowerTaken = false;
    std::vector<AI2BonusStageSystem::AI2BonusRespawnData> m_Drones;
};

class CShipyard_GameRuleAI2Mode : public RuleOfMatch<CGameRuleAI2ModeEx, ShipyardMatch> {
public:
    CShipyard_GameRuleAI2Mode();

    const char* GetPlayerClass() override { return "CShipyard_AI2PlayerController"; }
    void CreateSubSystems() override;
    void OnWorldStarting() override;
    void StartMatch() override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnAINoticeMessage(HOBJECT sender, MessageReader message) override;
    void AddCoreDamage(HOBJECT sender, MessageReader message) override;
    void BeginDefeat() override;
    void FillGameEnd(GAMEPROTO_SS_GAMEEND& report) override;
    bool IsBuyingCategory(int category) override;
    void OnDefenceWeaponChoice(HCLIENT client, MessageReader message) override;
    void SearchExtraItem(int player);  ///< whoever owns a golden sentry gun may make his better than others

    // --- The change of stage: stages.cpp

    float BeginStep(int state) override;
    void EndStep(int state) override;
    void OnNextRound() override;
    void AssignStartPoints();

    // --- The bonus round: bonus_round.cpp

    void ReadBonusTuning() override;
    void PrepareBonusRound() override;
    void UpdateBonusRound(float seconds) override;
    void OnBonusDeath(AI2ServerObject& monster, const MonsterDiedMessage& death) override;

private:
    using DroneRow = AI2BonusStageSystem::AI2BonusRespawnData;

    void MountTower(HCLIENT client, CAIModePlayerControllerEx* player, int kind);
    void TellCoreOfClient(HCLIENT client) const;
    void BeginStageChange(float seconds);
    void FinishStageChange();
    void StartEventScene(int scene, float seconds);
    HOBJECT GetPendingCore() const { return m_bCoreChanged ? HOBJECT{} : m_hNextCore; }

    void AddPathPoint(HOBJECT point);
    LTVector GetEjectPosition(const DroneRow& row) const;
    LTVector GetPathStart(const DroneRow& row) const;
    void PrepareDrone(DroneRow& row);
    void LaunchDrone(DroneRow& row);

    // Of the level.

    HOBJECT m_hNextCore;  ///< the one of the second stage, null for none
    AI2StageDoorManager m_Doors;
    std::map<int, std::vector<HOBJECT>> m_Paths;  ///< of drones: points in their order
};
