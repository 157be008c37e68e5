// Where monsters appear in the tower: numbers of AIRespawnPoints by group. 0 is the far side, 1 the walls.

AI3RiveRariv_MaxMapPoint <- 2;
AI3RiveRariv_MapPoint0 <- "1,2,3,4";
AI3RiveRariv_MapPoint1 <- "5,6";
