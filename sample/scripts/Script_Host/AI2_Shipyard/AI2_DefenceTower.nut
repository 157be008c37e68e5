// The towers of the defence maps, and the one that the Shipyard's core carries. Times in seconds, ranges in metres.

AI2_ShipyardDefenceTower_Type <- 1; // 0: it aims and shoots for the player
AI2_DefenceTower_NeedFuel <- 80;
AI2_DefenceTower_OperatingTime <- 17.5; // 2.5 of them it needs to get up and down
AI2_DefenceTower_ShotCount <- 10;
AI2_DefenceTower_AttackInterval <- 1.5;
AI2_DefenceTower_Damage <- 200.0;
AI2_DefenceTower_MaxDamageCount <- 3;
AI2_DefenceTower_SearchRange <- 5.0;
AI2_DefenceTower_SplashRange <- 5.0;
AI2_DefenceTower_LeftRightDegreeLimit <- 90.0;
AI2_DefenceTower_TopDownDegreeLimit <- 30.0;
