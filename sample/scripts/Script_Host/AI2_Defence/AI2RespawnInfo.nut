// Who comes to BrokenStation, and when.

// A control row is a group: its number, its start points (-1: those of each kind), then each kind and how many.
AI2_ControlCount <- 9;
AI2_ControlData0 <- "0, -1, BigCrawler,6, Stagger,4";
AI2_ControlData1 <- "1,  2, Sprinter,3, KaboomPot,2";
AI2_ControlData2 <- "2, -1, BigCrawler,6, AcidPot,3, Stagger,4";
AI2_ControlData3 <- "3, -1, SparkMole,3, EnergySpeater,2";
AI2_ControlData4 <- "4, -1, StoneLouser,2, GhostRunner,2, BigCrawler,8";
AI2_ControlData5 <- "5, -1, Demolisher,1, Disaster,1";
AI2_ControlData6 <- "6, -1, BigCrawler,12, Stagger,8, Sprinter,6";
AI2_ControlData7 <- "7, -1, SparkMole,5, EnergySpeater,4, StoneLouser,4";
AI2_ControlData8 <- "8, -1, Demolisher,2, Disaster,2, BigCrawler,10";

// When a group comes: round, condition (0: seconds of the round, 1: kills in it), its value, the group's number, and the
// seconds between two monsters.
AI2_RespawnCount <- 30;
AI2_RespawnData0 <- "1, 0,1,  0, 1.5";
AI2_RespawnData1 <- "1, 0,8,  1, 2";
AI2_RespawnData2 <- "2, 0,1,  2, 1.5";
AI2_RespawnData3 <- "2, 0,10, 3, 2";
AI2_RespawnData4 <- "3, 0,1,  4, 1.5";
AI2_RespawnData5 <- "3, 1,4,  5, 2";
for (local round = 4; round <= 15; ++round) {
    local row = 2 * round - 2;
    getroottable()["AI2_RespawnData" + row] <- round + ", 0,1,  " + (round % 2 ? 6 : 8) + ", 1";
    getroottable()["AI2_RespawnData" + (row + 1)] <- round + ", 0,10, 7, 1.5";
}

// Those who come all at once: round, start points, condition, its value, kind, how many.
AI2_EventRespawnCount <- 2;
AI2_EventRespawnData0 <- "2, 1, 1,6,  BigCrawler,2";
AI2_EventRespawnData1 <- "3, 1, 0,15, BigCrawler,3";
