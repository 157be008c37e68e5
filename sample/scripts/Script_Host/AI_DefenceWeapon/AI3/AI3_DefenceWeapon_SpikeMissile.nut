// The missile case of tower and canyon, by grade from 1 to 7. It sends a volley to the monsters around it, in sets with
// a pause between them; all sets but the first have one missile more. Ranges in metres, times in seconds, angles in
// degrees. How the missiles fly stands in AIModeMissile.nut.

Val_AI3DefenceWeaponSpikeMissile_Type <- 1; // 2: there is none

Val_AI3DefenceWeaponSpikeMissileRange <- 20.0;
Val_AI3DefenceWeaponSpikeMissileDamage <- 0;
Val_AI3DefenceWeaponSpikeMissileSplashDamageRange <- 3.0;
Val_AI3DefenceWeaponSpikeMissile_MinRange_1 <- 3.0;
Val_AI3DefenceWeaponSpikeMissile_StartCycleDelay_1 <- 0.5;
Val_AI3DefenceWeaponSpikeMissile_MissileCountPerCycle_1 <- 5;
Val_AI3DefenceWeaponSpikeMissile_MissileCountPerSet_1 <- 2;
Val_AI3DefenceWeaponSpikeMissile_ShootInterval_1 <- 0.3;
Val_AI3DefenceWeaponSpikeMissile_SetDelay_1 <- 1.0;
Val_AI3DefenceWeaponSpikeMissile_LimitSideAngle_1 <- 120.0;
Val_AI3DefenceWeaponSpikeMissile_LimitHeightAngle_1 <- 60.0;
Val_AI3DefenceWeaponSpikeMissileCoolTime <- 35.0;
Val_AI3DefenceWeaponSpikeMissileAutoDieTime <- 25.0;

function Get_AI3DefenceWeapon_SpikeMissileData(grade) { ::Val_AI3DefenceWeaponSpikeMissileDamage = 100 + 20 * grade; }
