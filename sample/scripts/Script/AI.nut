// Monsters that walk in a line behind a boss: how they come in patterns of rows. The quarry has none.

JumaRulePatternNum <- 0; // patterns for each phase of the boss
JumaRuleNumPerPattern <- 0; // rows in each pattern
JumaRuleRefreshAI <- 0; // the next pattern begins when so many are left
JumaRuleDamageRate <- 0.5; // of a guard's health, which its death costs the boss
JumaRuleStartPatternTime <- 5.0; // seconds until the boss sets off again

// Three beams, each after a player of its own, and a wave to run from.

AI_BossMultiBeam_ShotTime <- 2000; // ms
AI_BossMultiBeam_Speed <- 300; // cm a second
AI_BossMultiBeam_Damage <- 20; // a second
AI_BossLaserWave_ZoneSize <- 1000.0;
AI_BossLaserWave_Speed <- 500.0;
AI_BossLaserWave_Damage <- 10;
