// The bonus round of the Shipyard: drones fly past, and the players shoot them. Times in seconds.

Shipyard_AI2_BonusRoundTime <- 40.0;

// Which share of the drones brings what, in percent.
Shipyard_AI2_BonusRoundLimitPercent_PlayerHPRecovery <- 50.0;
Shipyard_AI2_BonusRoundLimitPercent_PlayerAttackStrengthen <- 70.0;
Shipyard_AI2_BonusRoundLimitPercent_BaseHPRecovery <- 90.0;

Shipyard_AI2_BonusRoundReward_PlayerHPRecovery <- 30;
Shipyard_AI2_BonusRoundReward_PlayerAttackStrengthenTime <- 120.0;
Shipyard_AI2_BonusRoundReward_PlayerAttackStrengthenRatio <- 1.2;
Shipyard_AI2_BonusRoundReward_BaseHPRecovery <- 5; // damage to the core

// Each row sends its drones from a node of the level along one of its paths.
function Shipyard_SetBonusRespawnData(rows) {
    foreach (index, kind in ["BonusHarpoonDrone", "BonusMachinegunDrone"]) {
        local row = AI2BonusRespawnData();
        row.strAIClassName = kind;
        row.fRespawnIntervalTime = 2.5;
        row.nMaxCount = 10;
        row.nEjectIndex = 50 + index;
        row.nPassIndex = 1 + index;
        row.fNextTime = 1.0 + index;
        rows.push_back(row);
    }
}
