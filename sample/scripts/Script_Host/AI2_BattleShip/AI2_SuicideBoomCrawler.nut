// The crawler that bursts wherever it dies: at the core, too. It looks at nobody. Ranges in metres.

SuicideBoomCrawler_HP <- 120;
SuicideBoomCrawler_MoveSpeed <- 450.0; // cm a second
SuicideBoomCrawler_SearchCharacter <- 0.0;
SuicideBoomCrawler_Fuel <- 5;
SuicideBoomCrawler_CoreDamage <- 1;

SuicideBoomCrawler_BoomRange <- 5.0;
SuicideBoomCrawler_BoomDamage_To_Player <- 30.0;
SuicideBoomCrawler_BoomDamage_To_AI <- 40.0;
SuicideBoomCrawler_BoomDamage_To_DefenceWeapon <- 25.0;
