// The spark mole claws people, and placed weapons when nobody else is there, until it has found the core.
// Times in seconds, ranges in metres.

SparkMole_HP <- 100; // without effect: AI2BaseData.nut has the health of all kinds
SparkMole_MoveSpeed <- 400.0; // cm a second
SparkMole_SearchCharacterRange <- 10.0;
SparkMole_Fuel <- 6;
SparkMole_CoreDamage <- 1;

SparkMole_Weapon_DamageRange <- 4.0;
SparkMole_Attack1_Interval <- 1.5;
SparkMole_Weapon_Damage1 <- 8;
SparkMole_Weapon_FireRange1 <- 3.0;
SparkMole_Strike_Delay1 <- 0.4;
SparkMole_Attack2_Interval <- 2.0;
SparkMole_Weapon_Damage2 <- 11;
SparkMole_Weapon_FireRange2 <- 3.0;
SparkMole_Strike_Delay2 <- 0.7;
