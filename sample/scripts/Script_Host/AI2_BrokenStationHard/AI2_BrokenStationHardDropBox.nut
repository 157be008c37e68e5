// Care packages of the BrokenStation map, in all its forms. What the numbers of the items mean, and the times for which
// clients wait, stand in AI2_Shipyard/AI2_DropBox.nut.

AI2BrokenStationHardDropBox_SustainTime <- 60.0; // seconds, in the hard form; in the others packages stay

// When they fall. After a round has begun: 1, round, seconds. When the core has so many percent of its life left:
// 2, percent. Both go on with the state of the match (0 for any), list of places, list of items, least and most packages.
AI2BrokenStationHardDropEventCount <- 5;
AI2BrokenStationHardDropEvent1 <- "1,1,3, 0,1,1,2,2";
AI2BrokenStationHardDropEvent2 <- "1,2,5, 0,1,2,1,2";
AI2BrokenStationHardDropEvent3 <- "1,3,5, 0,2,1,2,3";
AI2BrokenStationHardDropEvent4 <- "1,5,10, 0,2,1,2,3";
AI2BrokenStationHardDropEvent5 <- "2,50, 0,1,2,1,1";

// Numbers of the level's item boxes.
AI2BrokenStationHardDropPositionListCount <- 2;
AI2BrokenStationHardDropPositionList1 <- "1,2";
AI2BrokenStationHardDropPositionList2 <- "3,4,5";

AI2BrokenStationHardDropItemListCount <- 2;
AI2BrokenStationHardDropItemList1 <- "7,1,7,3";
AI2BrokenStationHardDropItemList2 <- "5,2";
