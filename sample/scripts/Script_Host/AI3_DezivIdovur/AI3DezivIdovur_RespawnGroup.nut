// Where monsters appear in the canyon: numbers of AIRespawnPoints by group, one for each stage.

AI3DezivIdovur_MaxMapPoint <- 4;
AI3DezivIdovur_MapPoint0 <- "1,2,3";
AI3DezivIdovur_MapPoint1 <- "4,5,6";
AI3DezivIdovur_MapPoint2 <- "7,8,9";
AI3DezivIdovur_MapPoint3 <- "10,11,12";
