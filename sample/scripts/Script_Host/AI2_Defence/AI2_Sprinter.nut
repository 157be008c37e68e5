// The sprinter runs to the core and looks at nobody. It is fast until its first hit, and for a while after each one.
// Times in seconds, ranges in metres.

Sprinter_HP <- 120; // without effect: AI2BaseData.nut has the health of all kinds
Sprinter_MoveSpeed <- 450.0; // cm a second
Sprinter_Fuel <- 6;
Sprinter_CoreDamage <- 1;
Sprinter_AccelationTime <- 2.0;
Sprinter_AccelationRate <- 1.5; // of its speed

Sprinter_Weapon_DamageRange <- 4.0;
Sprinter_Attack1_Interval <- 1.5;
Sprinter_Weapon_Damage1 <- 6;
Sprinter_Weapon_FireRange1 <- 3.0;
Sprinter_Strike_Delay1 <- 0.4;
Sprinter_Attack2_Interval <- 1.75;
Sprinter_Weapon_Damage2 <- 8;
Sprinter_Weapon_FireRange2 <- 3.0;
Sprinter_Strike_Delay2 <- 0.5;
