// The big crawler walks to the core, turns on whoever comes near or hurts it, and leaves two crawlers when it is killed.
// Times in seconds, ranges in metres. Its hit points and how far it sees stand with the map, in AI2BaseData.nut.

BigCrawler_HP <- 200; // without effect: AI2BaseData.nut has the health of all kinds
BigCrawler_MoveSpeed <- 350.0; // cm a second
BigCrawler_SearchCharacter <- 12.0;
BigCrawler_Fuel <- 8;
BigCrawler_CoreDamage <- 1;

BigCrawler_Weapon_DamageRange <- 4.0;
BigCrawler_Attack1_Interval <- 1.75;
BigCrawler_Weapon_Damage1 <- 8;
BigCrawler_Weapon_FireRange1 <- 3.0;
BigCrawler_Strike_Delay1 <- 0.5;
BigCrawler_Attack2_Interval <- 2.0;
BigCrawler_Weapon_Damage2 <- 12;
BigCrawler_Weapon_FireRange2 <- 3.0;
