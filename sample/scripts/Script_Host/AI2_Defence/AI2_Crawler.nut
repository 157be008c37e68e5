// It comes out of a big crawler and goes for whoever has killed that.

Crawler_SearchCharacter <- 0.0;
Crawler_HP <- 50;            // the map has the last word: BrokenStation_HP
Crawler_MoveSpeed <- 550.0;  // centimetres a second
Crawler_LifeTime <- 15;      // seconds
Crawler_Fuel <- 2;           // for its killer
Crawler_CoreDamage <- 1;

// Seconds between two attacks of a kind, and until the first blow lands.
Crawler_Attack1_Interval <- 1.2;
Crawler_Attack2_Interval <- 1.2;
Crawler_Strike_Delay1 <- 0.4;

// Metres: a blow begins within the fire range, and hits within the damage range.
Crawler_Weapon_FireRange1 <- 1.8;
Crawler_Weapon_FireRange2 <- 1.8;
Crawler_Weapon_DamageRange <- 2.5;
Crawler_Weapon_Damage1 <- 4;
Crawler_Weapon_Damage2 <- 5;
