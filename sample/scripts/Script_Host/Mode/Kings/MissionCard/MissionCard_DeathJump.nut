// The mission card in which the items lie high up. Who has one is safe.

Kings_DeathJump_MaxLevelCount <- 1;    // layouts, of which one is drawn
Kings_DeathJump_ObjectRegenTime <- 3;  // seconds until the next one lies there
