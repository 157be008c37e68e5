// The elite is like other energy speaters (AI2_Defence/AI2_EnergySpeater.nut), but has a gun of its own.
// Times in seconds, ranges in metres.

EliteSpeater_Weapon_Range <- 18.0;
EliteSpeater_Weapon_Interval <- 2.5;
EliteSpeater_Weapon_Delay <- 0.7;
EliteSpeater_Weapon_ProjectileAngle <- 45.0; // degrees
EliteSpeater_Weapon_Damage <- 18.0;
EliteSpeater_Weapon_DamageRange <- 4.0; // around the place where it lands
EliteSpeater_Weapon_ProjectilSpeed <- 18.0;
