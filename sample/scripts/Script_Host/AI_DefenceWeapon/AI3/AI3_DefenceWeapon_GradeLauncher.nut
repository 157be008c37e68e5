// The launcher of tower and canyon hits one monster and those around it, by grade from 1 to 7. Ranges in metres, times
// in seconds, the angle in degrees to each side.

Val_AI3DefenceWeaponGradeLauncherMinimumDamage <- 0;
Val_AI3DefenceWeaponGradeLauncherDamage <- 0; // at most
Val_AI3DefenceWeaponGradeLauncherRange <- 18.0;
Val_AI3DefenceWeaponGradeLauncher_Attack_Interval <- 1.5;
Val_AI3DefenceWeaponGradeLauncher_LimitAngle <- 70.0;
Val_AI3DefenceWeaponGradeLauncherSplashDamageRange <- 4.0;
Val_AI3DefenceWeaponGradeLauncherCoolTime <- 30.0;
Val_AI3DefenceWeaponGradeLauncherAutoDieTime <- 25.0;

function Get_AI3DefenceWeapon_GradeLauncherData(grade) {
    ::Val_AI3DefenceWeaponGradeLauncherMinimumDamage = 100 + 20 * grade;
    ::Val_AI3DefenceWeaponGradeLauncherDamage = 150 + 25 * grade;
}
