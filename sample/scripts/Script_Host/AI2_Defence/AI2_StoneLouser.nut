// The stone louser throws stones at people from afar, and leaps over what lies in its way. Times in seconds, ranges in
// metres.

StoneLouser_HP <- 200; // without effect: AI2BaseData.nut has the health of all kinds
StoneLouser_MoveSpeed <- 350.0; // cm a second
StoneLouser_SearchCharacterRange <- 15.0;
StoneLouser_Fuel <- 8;
StoneLouser_CoreDamage <- 1;

StoneLouser_Weapon_DamageRange <- 14.0;
StoneLouser_Attack1_Interval <- 2.5;
StoneLouser_Weapon_Damage1 <- 7;
StoneLouser_Weapon_FireRange1 <- 12.0;
StoneLouser_Strike_Delay1 <- 1.0;
StoneLouser_Attack2_Interval <- 3.0;
StoneLouser_Weapon_Damage2 <- 10;
StoneLouser_Weapon_FireRange2 <- 10.0;
StoneLouser_Strike_Delay2 <- 1.2;
