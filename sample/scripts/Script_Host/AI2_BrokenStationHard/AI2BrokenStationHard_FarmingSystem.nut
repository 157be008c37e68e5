// Hunter boxes that players find by killing elites: how many in each round at most, and the chance in percent for each
// elite, by the number of players.
AI2_HunterBox_Round1_5_LimitItem_Num <- 1;
AI2_HunterBox_Round1_5_Player1_GetItem_Percent <- 40.0;
AI2_HunterBox_Round1_5_Player2_GetItem_Percent <- 35.0;
AI2_HunterBox_Round1_5_Player3_GetItem_Percent <- 30.0;
AI2_HunterBox_Round1_5_Player4_GetItem_Percent <- 25.0;

AI2_HunterBox_Round6_10_LimitItem_Num <- 2;
AI2_HunterBox_Round6_10_Player1_GetItem_Percent <- 45.0;
AI2_HunterBox_Round6_10_Player2_GetItem_Percent <- 40.0;
AI2_HunterBox_Round6_10_Player3_GetItem_Percent <- 35.0;
AI2_HunterBox_Round6_10_Player4_GetItem_Percent <- 30.0;

AI2_HunterBox_Round11_15_LimitItem_Num <- 3;
AI2_HunterBox_Round11_15_Player1_GetItem_Percent <- 50.0;
AI2_HunterBox_Round11_15_Player2_GetItem_Percent <- 45.0;
AI2_HunterBox_Round11_15_Player3_GetItem_Percent <- 40.0;
AI2_HunterBox_Round11_15_Player4_GetItem_Percent <- 35.0;

// From this round on, who has none yet has a better chance.
AI2_HunterBox_MinimumConpensation_Round <- 5;
AI2_HunterBox_MinimumConpensation_Percent <- 75.0;
