// The air strike of the defence maps. Times in seconds, ranges in metres.

AirStrike_DamageToAI <- 400;
AirStrike_DamageToPlayer <- 1;
AirStrike_StartWait <- 2.0;  // until the bombs fall
AirStrike_DamageTime <- 1.0; // from then on until they hurt
AirStrike_DamageRange <- 8.0;
