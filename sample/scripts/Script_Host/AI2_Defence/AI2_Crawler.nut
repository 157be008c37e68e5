// What a big crawler leaves: small, quick, and soon dead. Times in seconds, ranges in metres.

Crawler_HP <- 50; // without effect: AI2BaseData.nut has the health of all kinds
Crawler_MoveSpeed <- 500.0; // cm a second
Crawler_SearchCharacter <- 15.0;
Crawler_LifeTime <- 10;
Crawler_Fuel <- 2;
Crawler_CoreDamage <- 1;

Crawler_Weapon_DamageRange <- 3.0;
Crawler_Attack1_Interval <- 1.25;
Crawler_Weapon_Damage1 <- 4;
Crawler_Weapon_FireRange1 <- 2.0;
Crawler_Strike_Delay1 <- 0.4;
Crawler_Attack2_Interval <- 1.5;
Crawler_Weapon_Damage2 <- 6;
Crawler_Weapon_FireRange2 <- 2.0;
