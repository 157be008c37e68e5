// The demolisher with a jet pack on his back. Times in seconds, lengths in cm.

JetPackDemolisher_HP <- 500;
JetPackDemolisher_MoveSpeed <- 300.0;
JetPackDemolisher_Fuel <- 15;
JetPackDemolisher_CoreDamage <- 2;

JetPackDemolisher_Weapon_DamageRange <- 450.0;
JetPackDemolisher_Attack1_Interval1 <- 2.0;
JetPackDemolisher_Weapon_Damage1Tower <- 15;
JetPackDemolisher_Weapon_Damage1User <- 20;
JetPackDemolisher_Weapon_FireRange1 <- 350.0;
JetPackDemolisher_Strike_Delay1 <- 0.6;

// All that he can do while he has the jet pack.
JetPackDemolisher_Attack1_Interval2 <- 2.5;
JetPackDemolisher_Weapon_Damage2Tower <- 20;
JetPackDemolisher_Weapon_Damage2User <- 15;
JetPackDemolisher_Weapon_FireRange2 <- 350.0;
JetPackDemolisher_Strike_Delay2 <- 0.8;
