// Care packages of the Shipyard, and what all defence maps share of them. Times in seconds.

// How long clients wait until they show a package and the plane that brings it.
AI2DropBox_DropBoxModelAppearTime <- 1.5;
AI2DropBox_AirPlaneModelAppearTime <- 0.5;

AI2DropBox_SustainTime <- 60.0; // of those that nobody takes

// Each package also has a number that says what is in it: 5 is fuel, the others are special weapons of host table 69:
// 1 to 4 are 11 to 14, 6 and 7 are 15 and 16.
AI2ShipyardSpecialBox_FuelCharge_ChargeValue <- 40;

// The rows are explained in AI2_BrokenStationHard/AI2_BrokenStationHardDropBox.nut. The state is 2 after the change of
// the stage.
AI2ShipyardDropEventCount <- 5;
AI2ShipyardDropEvent1 <- "1,1,5, 0,1,1,2,2";
AI2ShipyardDropEvent2 <- "1,4,5, 0,1,2,1,2";
AI2ShipyardDropEvent3 <- "1,7,5, 0,1,1,2,2";
AI2ShipyardDropEvent4 <- "1,12,5, 2,2,1,2,3";
AI2ShipyardDropEvent5 <- "2,50, 0,1,2,1,1";
AI2ShipyardDropPositionListCount <- 2;
AI2ShipyardDropPositionList1 <- "1,2";
AI2ShipyardDropPositionList2 <- "3,4,5";
AI2ShipyardDropItemListCount <- 2;
AI2ShipyardDropItemList1 <- "7,1,3";
AI2ShipyardDropItemList2 <- "5,2";
