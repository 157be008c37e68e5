// The demolisher tears down placed weapons, then turns to people. Some hits harden it for a while.
// Times in seconds, ranges in cm.

Demolisher_HP <- 500; // without effect: AI2BaseData.nut has the health of all kinds
Demolisher_MoveSpeed <- 300.0;
Demolisher_SearchCharacterRange <- 15.0; // metres
Demolisher_Fuel <- 20;
Demolisher_CoreDamage <- 2;

Demolisher_SkillActiveRate <- 10.0; // percent of the hits
Demolisher_SkillActiveTime <- 4.0;
Demolisher_SkillDefenseRate <- 0.5; // of the damage
Demolisher_SkillSpeedRate <- 1.5;   // of its speed

// Its claws hurt placed weapons (Tower) and people (User).
Demolisher_Weapon_DamageRange <- 450.0;
Demolisher_Attack1_Interval1 <- 1.75;
Demolisher_Weapon_Damage1Tower <- 30;
Demolisher_Weapon_Damage1User <- 14;
Demolisher_Weapon_FireRange1 <- 350.0;
Demolisher_Strike_Delay1 <- 0.6;
Demolisher_Attack1_Interval2 <- 2.25;
Demolisher_Weapon_Damage2Tower <- 45;
Demolisher_Weapon_Damage2User <- 18;
Demolisher_Weapon_FireRange2 <- 350.0;
Demolisher_Strike_Delay2 <- 0.8;
