// The energy speater stops far away and lobs balls of energy. Times in seconds, ranges in metres. What else it is like
// stands with the map, in AI2BaseData.nut.

Speater_Weapon_Range <- 15.0;
Speater_Weapon_Interval <- 3.0;
Speater_Weapon_Delay <- 0.8;
Speater_Weapon_ProjectileAngle <- 45.0; // degrees
Speater_Weapon_Damage <- 12.0;
Speater_Weapon_DamageRange <- 3.0; // around the place where it lands
Speater_Weapon_ProjectilSpeed <- 15.0;

// On the BattleShip map it steps aside when it has taken much damage. Lengths in cm.
Speater_SideStep_ActiveSumDamage <- 60;
Speater_SideStep_ActiveMinimumLength <- 500.0;
Speater_SideStep_ActiveProbability <- 50;
Speater_SideStep_SpeedRate <- 1.5;
Speater_SideStep_MoveValue <- 400.0;
Speater_SideStep_CoolTime <- 5.0;
Speater_SideStepTime <- 1.0;
