// The tower: floor by floor down, with a boss on some, a lift between them, damage zones, and a bonus stage.
#pragma once

#include "modes/ai3/rule.h"
#include "modes/ai3/tower/bonus_stage.h"
#include "modes/ai3/tower/damage_zones.h"
#include "modes/ai3/tower/elevator.h"

enum TowerState : int {
    kStateBossDead = 7,
    kStateFloorChange = 8,
    kStateBonusStart = 9,
    kStateBonusEnd = 10,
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
    int GetMaxRound() override;
    void LoadRespawnData() override;
    bool IsPastMaxRound() override;

    // Of the level; they stay as long as the world.

    AI3RiveRarivElevatorSystem m_Elevator;
    AI3RiveRarivDamageZoneSystem m_DamageZones;
};
