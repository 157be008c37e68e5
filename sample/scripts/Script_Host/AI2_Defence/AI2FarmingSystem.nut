// Items that players find by killing monsters: how many in each round at most, and the chance for each kill in percent,
// by the number of players.
AI2_Round1_5_LimitItem_Num <- 2;
AI2_Round1_5_Player1_GetItem_Percent <- 10.0;
AI2_Round1_5_Player2_GetItem_Percent <- 8.0;
AI2_Round1_5_Player3_GetItem_Percent <- 6.0;
AI2_Round1_5_Player4_GetItem_Percent <- 5.0;

AI2_Round6_10_LimitItem_Num <- 3;
AI2_Round6_10_Player1_GetItem_Percent <- 12.0;
AI2_Round6_10_Player2_GetItem_Percent <- 10.0;
AI2_Round6_10_Player3_GetItem_Percent <- 8.0;
AI2_Round6_10_Player4_GetItem_Percent <- 6.0;

AI2_Round11_15_LimitItem_Num <- 4;
AI2_Round11_15_Player1_GetItem_Percent <- 15.0;
AI2_Round11_15_Player2_GetItem_Percent <- 12.0;
AI2_Round11_15_Player3_GetItem_Percent <- 10.0;
AI2_Round11_15_Player4_GetItem_Percent <- 8.0;
