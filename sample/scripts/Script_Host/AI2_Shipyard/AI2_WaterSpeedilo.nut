// The water speedilo runs to the core and claws whoever comes near. A hit drives it on for a while. Times in seconds,
// ranges in metres.

WaterSpeedilo_HP <- 120;
WaterSpeedilo_MoveSpeed <- 500.0; // cm a second
WaterSpeedilo_SearchCharacterRange <- 0.15; // in hundreds
WaterSpeedilo_Fuel <- 6;
WaterSpeedilo_CoreDamage <- 1;
WaterSpeedilo_AccelationTime <- 2.0;
WaterSpeedilo_AccelationRate <- 1.5;

WaterSpeedilo_Weapon_DamageRange <- 4.0;
WaterSpeedilo_Attack1_Interval <- 1.5;
WaterSpeedilo_Weapon_Damage1 <- 7;
WaterSpeedilo_Weapon_FireRange1 <- 3.0;
WaterSpeedilo_Strike_Delay1 <- 0.4;
WaterSpeedilo_Attack2_Interval <- 1.5;
WaterSpeedilo_Weapon_Damage2 <- 7;
WaterSpeedilo_Weapon_FireRange2 <- 3.0;
WaterSpeedilo_Strike_Delay2 <- 0.4;
