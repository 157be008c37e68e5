// The elite is like other crawlers (AI2_Defence/AI2_Crawler.nut), but bites harder.

EliteCrawler_Weapon_Damage1 <- 7;
EliteCrawler_Weapon_Damage2 <- 10;
