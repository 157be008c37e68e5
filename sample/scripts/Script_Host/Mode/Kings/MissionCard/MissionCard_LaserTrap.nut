// The mission card with barriers of light and air strikes. Times are in seconds.

Kings_LaserTrap_AddLaserTrapInterval <- 5.5;         // none comes in the last second of a mission
Kings_LaserTrap_LaserTrapDecreaseOffset <- 0.5;      // less after each barrier
Kings_LaserTrap_LimitiedLaserTrapInterval <- 2.0;    // but never less than this
Kings_LaserTrap_LaserTrapSpeed <- 400.0;             // cm/s

Kings_AirStrike_StartWait <- 2.0;    // until the bombs fall
Kings_AirStrike_DamageTime <- 1.5;   // from then on until they hurt
Kings_AirStrike_DamageRange <- 4.0;  // m
Kings_AirStrike_DamageToPlayer <- 60;
Kings_AirStrike_DamageToAI <- 60;
