// The sheep mode. Times are seconds, where rooms don't say them.
SheepMode_RoundTime <- 300;
SheepMode_RoundTimeScoreMode <- 600;
SheepMode_Active_WolfMode_DeathCount <- 5;  // who has died so often for nothing comes back as a wolf

// What each kind earns its carrier in a second, and when it is taken where it stands
SheepMode_SheepNormal_PointPerSec <- 100;
SheepMode_SheepNormal_TakeBonus <- 300;

SheepMode_SheepScary_PointPerSec <- 80;
SheepMode_SheepScary_TakeBonus <- 300;
SheepMode_SheepScary_DamageDecrease <- 0.7;  // share of the damage that its carrier takes

SheepMode_SheepRecovery_PointPerSec <- 80;
SheepMode_SheepRecovery_TakeBonus <- 300;
SheepMode_SheepRecovery_RecoveryPerKill <- 50;

SheepMode_SheepSafeGuard_PointPerSec <- 80;
SheepMode_SheepSafeGuard_TakeBonus <- 300;
SheeoMode_SheepSafeGuard_Shield <- 100.0;  // damage

SheepMode_SheepStealth_PointPerSec <- 80;
SheepMode_SheepStealth_TakeBonus <- 300;

SheepMode_SheepGold_PointPerSec <- 250;
SheepMode_SheepGold_TakeBonus <- 1000;

SheepMode_SheepCurse_PointPerSec <- 150;
SheepMode_SheepCurse_TakeBonus <- 500;
