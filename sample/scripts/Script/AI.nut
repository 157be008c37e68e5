// Monsters that walk in a line behind a boss: how they come in patterns of rows. The quarry has none.

JumaRulePatternNum <- 0; // patterns for each phase of the boss
JumaRuleNumPerPattern <- 0; // rows in each pattern
JumaRuleRefreshAI <- 0; // the next pattern begins when so many are left
JumaRuleDamageRate <- 0.5; // of a guard's health, which its death costs the boss
JumaRuleStartPatternTime <- 5.0; // seconds until the boss sets off again
