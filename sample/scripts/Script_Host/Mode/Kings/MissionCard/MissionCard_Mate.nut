// The mission card with fields on which mates have to find together.

Kings_Mate_GoalPersons <- 2;  // no more, and no fewer
Kings_Mate_FieldCount <- 4;
Kings_Mate_FieldRadius <- 150;
Kings_Mate_RespawnInfo <- "20,21,22,23,24,25,26,27";  // places, of which some are drawn that lie far enough apart
