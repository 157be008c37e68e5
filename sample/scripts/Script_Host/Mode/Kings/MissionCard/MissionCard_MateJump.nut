// The mission card with fields for mates that lie high up.

Kings_MateJump_GoalPersons <- 2;  // no more, and no fewer
Kings_MateJump_FieldCount <- 2;   // platforms
Kings_MateJump_FieldRadius <- 150;
Kings_MateJump_RespawnInfo <- "28,29";
