// How monsters that walk in chains come behind their boss. The levels of the sample have none.

JumaRulePatternNum <- 0;           // patterns for each phase of the boss
JumaRuleNumPerPattern <- 0;        // control rows of a pattern
JumaRuleRefreshAI <- 0;            // monsters left when the next pattern begins
JumaRuleDamageRate <- 0.0;         // share of a broken barrier's health that the boss loses
JumaRuleStartPatternTime <- 0.0;   // seconds before the first pattern
