// Where monsters appear in the tower: numbers of AIRespawnPoints by group. 0 is the far side, 1 the walls, 2 the middle of
// the far side, 3 that of the hall, and 4 the air.

AI3RiveRariv_MaxMapPoint <- 5;
AI3RiveRariv_MapPoint0 <- "1,2,3,4";
AI3RiveRariv_MapPoint1 <- "5,6";
AI3RiveRariv_MapPoint2 <- "2,3";
AI3RiveRariv_MapPoint3 <- "7";
AI3RiveRariv_MapPoint4 <- "8";
