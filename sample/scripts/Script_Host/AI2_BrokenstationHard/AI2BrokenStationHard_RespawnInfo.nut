// Who comes to BrokenStation in its hard form, and when. The rows are explained in AI2_Defence/AI2RespawnInfo.nut.

AI2BH_ControlCount <- 10;
AI2BH_ControlData0 <- "0, -1, BigCrawler,5, Stagger,4";
AI2BH_ControlData1 <- "1, -1, EliteStagger,1, EliteSparkMole,1";
AI2BH_ControlData2 <- "2, -1, SparkMole,4, KaboomPot,2, AcidPot,2";
AI2BH_ControlData3 <- "3, -1, EliteEnergySpeater,1, EliteBigCrawler,1";
AI2BH_ControlData4 <- "4, -1, StoneLouser,2, Sprinter,4, BigCrawler,4";
AI2BH_ControlData5 <- "5, -1, EliteDemolisher,1";
AI2BH_ControlData6 <- "6, -1, EnergySpeater,2, Stagger,5, SparkMole,3";
AI2BH_ControlData7 <- "7, -1, EliteBigCrawler,2, EliteStagger,2";
AI2BH_ControlData8 <- "8,  3, Sprinter,4, BigCrawler,5, Demolisher,1";
AI2BH_ControlData9 <- "9,  3, EliteDisaster,1, Disaster,1";

AI2BH_RespawnCount <- 12;
AI2BH_RespawnData0 <- "1, 0,1,  0, 1.5";
AI2BH_RespawnData1 <- "1, 0,8,  1, 2";
AI2BH_RespawnData2 <- "2, 0,1,  2, 1.5";
AI2BH_RespawnData3 <- "2, 0,8,  3, 2";
AI2BH_RespawnData4 <- "3, 0,1,  4, 1.5";
AI2BH_RespawnData5 <- "3, 1,4,  5, 2";
AI2BH_RespawnData6 <- "4, 0,1,  6, 1.5";
AI2BH_RespawnData7 <- "4, 0,10, 7, 2";
// From here on they also come through the door.
AI2BH_RespawnData8 <- "5, 0,1,  8, 1.5";
AI2BH_RespawnData9 <- "5, 1,4,  7, 2";
AI2BH_RespawnData10 <- "6, 0,1,  8, 1";
AI2BH_RespawnData11 <- "6, 1,5,  9, 2";

AI2BH_EventRespawnCount <- 1;
AI2BH_EventRespawnData0 <- "6, 1, 0,12, EliteSparkMole,2";
