// The healing base of the defence maps.

AI2_Shipyard_RecoveryHPBase_Range <- 4.0; // metres
AI2_Shipyard_RecoveryHPBase_MaintainTime <- 30.0; // seconds
AI2_Shipyard_RecoveryHPBase_HealPerSecond <- 10.0;
