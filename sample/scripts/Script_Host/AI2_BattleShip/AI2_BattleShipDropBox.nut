// Care packages of the BattleShip. The rows are explained in AI2_BrokenStationHard/AI2_BrokenStationHardDropBox.nut, the
// items in AI2_Shipyard/AI2_DropBox.nut. Times in seconds.

AI2BattleShipDropBox_DropBoxModelAppearTime <- 1.5;
AI2BattleShipDropBox_SustainTime <- 60.0;

AI2BattleShipDropEventCount <- 4;
AI2BattleShipDropEvent1 <- "1,1,5, 0,1,1,2,2";
AI2BattleShipDropEvent2 <- "1,6,5, 0,1,2,1,2";
AI2BattleShipDropEvent3 <- "1,11,5, 0,1,1,2,2";
AI2BattleShipDropEvent4 <- "2,50, 0,1,2,1,1";
AI2BattleShipDropPositionListCount <- 1;
AI2BattleShipDropPositionList1 <- "1,2,3,4";
AI2BattleShipDropItemListCount <- 2;
AI2BattleShipDropItemList1 <- "7,1,3";
AI2BattleShipDropItemList2 <- "5,7";
