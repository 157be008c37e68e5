// It follows its way to the core and claws players on the way. Killed by one, it splits into two crawlers.

BigCrawler_SearchCharacter <- 0.08;  // metres in which it sees players, times 100
BigCrawler_HP <- 200;                // the map has the last word: BrokenStation_HP
BigCrawler_MoveSpeed <- 300.0;       // centimetres a second
BigCrawler_Fuel <- 10;               // for its killer
BigCrawler_CoreDamage <- 2;

// Seconds between two attacks of a kind, and until the first blow lands.
BigCrawler_Attack1_Interval <- 1.75;
BigCrawler_Attack2_Interval <- 2.25;
BigCrawler_Strike_Delay1 <- 0.6;

// Metres: a blow begins within the fire range, and hits within the damage range.
BigCrawler_Weapon_FireRange1 <- 2.5;
BigCrawler_Weapon_FireRange2 <- 2.5;
BigCrawler_Weapon_DamageRange <- 3.5;
BigCrawler_Weapon_Damage1 <- 8;
BigCrawler_Weapon_Damage2 <- 12;
