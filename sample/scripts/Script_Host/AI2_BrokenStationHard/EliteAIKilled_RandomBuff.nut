// What all players may get when an elite is killed. The rates are percent; the rest of 100 is nothing.

AI2_BrokenStationHard_EliteAIKilled_RandomBuff_AddFuelRate <- 35;
AI2_BrokenStationHard_EliteAIKilled_RandomBuff_AddFuelAmount <- 20;
AI2_BrokenStationHard_EliteAIKilled_RandomBuff_SpeedRate <- 30;
AI2_BrokenStationHard_EliteAIKilled_RandomBuff_SpeedTime <- 8.0; // seconds
AI2_BrokenStationHard_EliteAIKilled_RandomBuff_RecoveryAmmoRate <- 25;
