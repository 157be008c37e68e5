// The elite is like other big crawlers (AI2_Defence/AI2_BigCrawler.nut), but strikes harder, and leaves elite crawlers.

EliteBigCrawler_Weapon_Damage1 <- 13;
EliteBigCrawler_Weapon_Damage2 <- 18;
