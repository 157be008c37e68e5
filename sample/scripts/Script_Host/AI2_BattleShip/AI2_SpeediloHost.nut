// The speedilo host bites who is near, and runs faster after each hit. Times in seconds, ranges in metres.

SpeediloHost_HP <- 150;
SpeediloHost_MoveSpeed <- 450.0; // cm a second
SpeediloHost_Fuel <- 8;
SpeediloHost_CoreDamage <- 1;
SpeediloHost_SearchCharacterRange <- 0.15; // in hundreds

SpeediloHost_AccelationTime <- 2.0;
SpeediloHost_AccelationRate <- 1.6;

SpeediloHost_Weapon_DamageRange <- 4.0;
SpeediloHost_Attack1_Interval <- 1.75;
SpeediloHost_Weapon_Damage1 <- 8;
SpeediloHost_Weapon_FireRange1 <- 3.0;
SpeediloHost_Strike_Delay1 <- 0.4;
SpeediloHost_Attack2_Interval <- 1.75;
SpeediloHost_Weapon_Damage2 <- 8;
SpeediloHost_Weapon_FireRange2 <- 3.0;
SpeediloHost_Strike_Delay2 <- 0.4;
