// The bonus round of the BattleShip: cocoons appear all over the deck, and the players destroy them with lightning rods.
// Times in seconds.

BattleShip_AI2_BonusRoundTime <- 40.0;
BattleShip_AI2_ClearCocoonCount <- 40; // more than that many don't count
BattleShip_AI2_MaximumCocoonCount <- 20;
BattleShip_AI2_OnceRespawnCocoonCount <- 5;
BattleShip_AI2_RespawnIntervalTime <- 2.0;

// Which share of them brings what, in percent. What it brings of health and repair is the same as on the Shipyard.
BattleShip_AI2_BonusRoundLimitPercent_PlayerHPRecovery <- 50.0;
BattleShip_AI2_BonusRoundLimitPercent_PlayerAttackStrengthen <- 70.0;
BattleShip_AI2_BonusRoundLimitPercent_BaseHPRecovery <- 90.0;
BattleShip_AI2_BonusRoundReward_PlayerAttackStrengthenTime <- 120.0;
BattleShip_AI2_BonusRoundReward_PlayerAttackStrengthenRatio <- 1.2;

// So many of 10,000 cocoons hold a coin, by the number of players.
BattleShip_AI2_BonusRoundReward_CoinRate_Player1 <- 2000;
BattleShip_AI2_BonusRoundReward_CoinRate_Player2 <- 1800;
BattleShip_AI2_BonusRoundReward_CoinRate_Player3 <- 1600;
BattleShip_AI2_BonusRoundReward_CoinRate_Player4 <- 1400;
BattleShip_AI2_BonusRoundReward_CoinRate_Player5 <- 1200;
