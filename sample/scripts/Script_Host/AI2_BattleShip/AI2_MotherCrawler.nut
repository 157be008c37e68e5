// The mother crawler hunts whoever has hurt her most. Times in seconds, ranges in metres, speeds in cm a second.

MotherCrawler_HP <- 1000;
MotherCrawler_MoveSpeed <- 350.0;
MotherCrawler_SearchCharacter <- 0.4; // in hundreds
MotherCrawler_Fuel <- 80;
MotherCrawler_CoreDamage <- 0;
MotherCrawler_AggroCheckTime <- 3.0;

MotherCrawler_Weapon_DamageRange <- 5.0;
MotherCrawler_Strike_Delay1 <- 0.6;
MotherCrawler_Attack1_Interval <- 1.75;
MotherCrawler_Weapon_Damage1 <- 20;
MotherCrawler_Weapon_FireRange1 <- 4.0;
MotherCrawler_Attack2_Interval <- 2.5;
MotherCrawler_Weapon_Damage2 <- 30;
MotherCrawler_Weapon_FireRange2 <- 4.0;

// Her roar calls cocoons, more often once she has lost half her health.
MotherCrawler_RoarSkillCoolTime_Phase1 <- 25.0;
MotherCrawler_RoarSkillCoolTime_Phase2 <- 15.0;
MotherCrawler_RoarCreateCocoonCount <- 2;

MotherCrawler_DashSkillCoolTime <- 20.0;
MotherCrawler_DashSkillTime <- 5;
MotherCrawler_DashSkillSpeedRate <- 2.0;

// So much damage by lightning rods lets two small ones out.
MotherCrawler_CreateChildDamage <- 150;
MotherCrawler_ShootingOutSpeed_1 <- 800.0;
MotherCrawler_ShootingOutSpeed_2 <- 600.0;

// What she throws while her prey is upstairs. Each of them brings three crawlers.
MotherCrawler_UpFloorProjectileFirstDelayTimer <- 3.0;
MotherCrawler_UpFloorProjectileTime <- 5.0;
MotherCrawler_UpFloorProjectileDamage <- 20;
MotherCrawler_UpFloorProjectileSpeed <- 900.0;
MotherCrawler_UpFloorProjectileRange <- 400.0; // cm
