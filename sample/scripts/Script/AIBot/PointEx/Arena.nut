// Points of the arena for squads of bots. Numbers are those of the level's path points.

Arena_Flag_Point_Path_1_3 <- "1, 2, 3";
Arena_Flag_Point_Path_3_1 <- "3, 2, 1";

Arena_Flag_Point_Group_Cover <- "2";
Arena_Flag_Point_0002_Link_Cover <- "5";
Arena_Flag_Point_Group_Sniper <- "2";
Arena_Flag_Point_0002_Link_Sniper <- "6";

Arena_Flag_Point_Group_Jump_Start <- "2, 4";
Arena_Flag_Point_Group_Jump <- "2_4, 4_2";
Arena_Flag_Point_Jump_2_4 <- "7";
Arena_Flag_Point_Jump_4_2 <- "7";

Arena_Flag_Point_Group_BL_A_Count <- 1;
Arena_Flag_Point_Group_BL_A_1 <- "1, 2";
Arena_Flag_Point_Group_GR_A_Count <- 1;
Arena_Flag_Point_Group_GR_A_1 <- "3, 2";

Arena_Flag_Point_Group_BL_B_Count <- 1;
Arena_Flag_Point_Group_BL_B_1 <- "1, 4";
Arena_Flag_Point_Group_BL_MID_Count <- 2;
Arena_Flag_Point_Group_BL_MID_1 <- "2, 4";
Arena_Flag_Point_Group_BL_MID_2 <- "2, 3";
Arena_Flag_Point_Group_BL_SNIPER_Count <- 1;
Arena_Flag_Point_Group_BL_SNIPER_1 <- "1, 2";
Arena_Flag_Point_Group_GR_B_Count <- 1;
Arena_Flag_Point_Group_GR_B_1 <- "3, 4";
Arena_Flag_Point_Group_GR_MID_Count <- 2;
Arena_Flag_Point_Group_GR_MID_1 <- "2, 4";
Arena_Flag_Point_Group_GR_MID_2 <- "2, 1";
Arena_Flag_Point_Group_GR_SNIPER_Count <- 1;
Arena_Flag_Point_Group_GR_SNIPER_1 <- "3, 2";
Arena_Flag_Point_Group_DEF_A_Count <- 1;
Arena_Flag_Point_Group_DEF_A_1 <- "2, 3";
Arena_Flag_Point_Group_DEF_B_Count <- 1;
Arena_Flag_Point_Group_DEF_B_1 <- "2, 4";
