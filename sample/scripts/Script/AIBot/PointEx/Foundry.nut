// Points of the foundry for squads of bots. Numbers are those of the level's path points: 1 and 4 are the homes, 2 and 3
// the sites, 5 and 6 lie behind the halls, 7 and 8 before them, 9 and 10 in the yard, and 11 and 12
// at the south walls.

Foundry_Flag_Point_Path_1_2 <- "1, 7, 2";
Foundry_Flag_Point_Path_1_3 <- "1, 8, 3";

Foundry_Flag_Point_Group_Cover <- "5, 6";
Foundry_Flag_Point_0005_Link_Cover <- "13";
Foundry_Flag_Point_0006_Link_Cover <- "14";

// Where attackers go.
Foundry_Flag_Point_Group_BL_A_Count <- 1;
Foundry_Flag_Point_Group_BL_A_1 <- "2, 7";
Foundry_Flag_Point_Group_BL_B_Count <- 1;
Foundry_Flag_Point_Group_BL_B_1 <- "3, 8";
Foundry_Flag_Point_Group_BL_MID_Count <- 1;
Foundry_Flag_Point_Group_BL_MID_1 <- "9, 7, 8";
Foundry_Flag_Point_Group_BL_SNIPER_Count <- 1;
Foundry_Flag_Point_Group_BL_SNIPER_1 <- "7, 8";

// Where defenders go.
Foundry_Flag_Point_Group_GR_A_Count <- 1;
Foundry_Flag_Point_Group_GR_A_1 <- "5, 10";
Foundry_Flag_Point_Group_GR_B_Count <- 1;
Foundry_Flag_Point_Group_GR_B_1 <- "6, 10";
Foundry_Flag_Point_Group_GR_MID_Count <- 1;
Foundry_Flag_Point_Group_GR_MID_1 <- "5, 6";
Foundry_Flag_Point_Group_GR_SNIPER_Count <- 1;
Foundry_Flag_Point_Group_GR_SNIPER_1 <- "5, 6";

// Who guards a site, of either team.
Foundry_Flag_Point_Group_DEF_A_Count <- 1;
Foundry_Flag_Point_Group_DEF_A_1 <- "5, 10";
Foundry_Flag_Point_Group_DEF_B_Count <- 1;
Foundry_Flag_Point_Group_DEF_B_1 <- "6, 10";
