// The mission card with charges. Times are seconds.

Kings_C4Defuse_C4PlantBeginIndex <- 0;
Kings_C4Defuse_C4PlantEndIndex <- 50;
Kings_C4Defuse_C4PlantRespawnCount <- 12;  // each on one of the places 0 to 50, if the level has it
Kings_C4Defuse_C4PlantDistance <- 400;     // centimetres: reach of a blast, and of who defuses
Kings_C4Defuse_C4PlantPower <- 150;        // damage in the middle of a blast
Kings_C4Defuse_C4PlantWeaponType <- 15;
Kings_C4Defuse_C4PlantTime_Min <- 12;      // until one goes off
Kings_C4Defuse_C4PlantTime_Max <- 28;
Kings_C4Defuse_C4ThrowTerm <- 5;           // between the commander's throws
Kings_C4Defuse_C4ThrowTime_Min <- 5;
Kings_C4Defuse_C4ThrowTime_Max <- 8;
