// The lightning rod of the BattleShip map.

LightningRod_TargetHitDamage <- 1000.0;
LightningRod_TargetAroundDamage <- 30.0;
LightningRod_DamageRange <- 8.0; // metres
