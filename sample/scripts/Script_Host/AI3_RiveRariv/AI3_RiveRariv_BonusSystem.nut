// The bonus stage of the tower: the players protect a penguin from the monsters.

AI3_RiveRariv_BonusRound_ClearRoundNumber <- 1; // after this level; 0: never
AI3_RiveRariv_BonusRoundTime <- 20.0;

// Percent of the penguin's health with which the players are healed, and get boxes.
AI3_RiveRariv_BonusRoundReward_RecoveryHP_HPRate <- 30.0;
AI3_RiveRariv_BonusRoundReward_RandomBox_HPRate <- 60.0;

// The ways that it may take: numbers of the level's TwisterWayPoints.
AI3_RiveRariv_BonusRound_MaxPattern <- 3;
AI3_RiveRariv_BonusRound_Pattern1 <- "1,2,3,4";
AI3_RiveRariv_BonusRound_Pattern2 <- "4,5,1";
AI3_RiveRariv_BonusRound_Pattern3 <- "3,5,2";
