// Several air strikes at once, on a ring around the target. The rest is as for a single one.

MultipleAirStrike_ScatterDistance <- 8.0; // metres
MultipleAirStrike_Figure <- 8;
MultipleAirStrike_ScatterRangeRatio <- 0.75; // of the range of a single one
MultipleAirStrike_DamageRatio <- 0.5;
MultipleAirStrike_DamageTime <- 2.0; // seconds
