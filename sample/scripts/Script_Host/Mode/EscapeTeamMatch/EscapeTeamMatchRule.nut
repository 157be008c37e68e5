// The escape with a VIP.

AIVipCharacterType <- 59;                // row in host table 22
AIVipWeaponButeIndex <- 1;

StartMatchRoundPlayTime <- 90.0;         // seconds until somebody has to have found the VIP
BlackListEscapeLimitTime <- 20.0;        // seconds from his death on
BlackListEscapeRemainTime <- 12.0;       // what is left of them when the helicopter takes people in
BlackListEscapeIntervalTime <- 3.0;      // seconds between two of them
BlackListEscaepUsersMax <- 3;            // who have to get away

// How he fights.
AIVipViewRange <- 2500.0;
AIVipViewAngle <- 70.0;                  // degrees to each side
AIVipShootAccuracyProbability <- 5.0;
AIVipShootAccuracyDist <- 1.6;           // metres; the more, the better he aims
AIVipShootRepeatCount <- "2,4";          // shots in a burst
AIVipShootAttackSpeed <- "600,1200";     // milliseconds between two bursts
AIVipShootModelNodeHitBoxProbability <- "10,60,30";  // head, chest, belly
