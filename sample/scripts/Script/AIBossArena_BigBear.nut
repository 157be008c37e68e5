// The big bear of the boss arena. Times in milliseconds, lengths in centimetres.

// It leaps at the farthest player, and lands this far in front of him.
Arena_BigBear_Ambush_Speed <- 15; // of the clock while it flies
Arena_BigBear_Ambush_Angle <- 45; // degrees
Arena_BigBear_Ambush_FrontRange <- 150.0;
Arena_BigBear_Ambush_Size <- 350.0;
Arena_BigBear_Ambush_Damage <- 40;

Arena_BigBear_Roar_Damage <- 30.0;
Arena_BigBear_Roar_Hit_Size <- 900.0;
Arena_BigBear_Roar_ChargeTime <- 2000;
Arena_BigBear_Roar_HitDelayTime <- 400;

// Its weapons: one shell, a stream of bullets, many missiles.
Arena_BigBear_Cannon_Boom_FireStayTime <- 1500; // before the shot
Arena_BigBear_Cannon_Boom_Damage <- 50.0;
Arena_BigBear_Cannon_Boom_Size <- 300.0;
Arena_BigBear_Cannon_Fire_Speed <- 10.0; // of the clock while the shell flies
Arena_BigBear_Cannon_Fire_Angle <- 45.0; // degrees

Arena_BigBear_Gatling_MoveStartStayTime <- 1000; // before the bullets follow anybody
Arena_BigBear_Gatling_FireTime <- 5000.0;
Arena_BigBear_Gatling_MoveSpeed <- 0.25; // a millisecond
Arena_BigBear_Gatling_BulletZoneDamage <- 8.0;
Arena_BigBear_Gatling_BulletZoneRange <- 200.0;
Arena_BigBear_Gatling_BulletZoneGapTime <- 300;

Arena_BigBear_Launcher_TargetCount <- 8; // at most 21
Arena_BigBear_Launcher_Range <- 300;
Arena_BigBear_Launcher_Damage <- 35.0;
Arena_BigBear_Launcher_Fire_StayTime <- 1000;
Arena_BigBear_Launcher_TargetTime_Min <- 0;
Arena_BigBear_Launcher_TargetTime_Max <- 3000;
Arena_BigBear_Launcher_FlyTime_Min <- 1000;
Arena_BigBear_Launcher_FlyTime_Max <- 2000;
