// The plasma shocker of tower and canyon slows down one monster after another. Ranges in metres, times in seconds.

Val_AI3DefenceWeaponPlasmaShockerRange <- 10.0;
Val_AI3DefenceWeaponPlasmaShockerFireDelay <- 0.0;
Val_AI3DefenceWeaponPlasmaShockerCoolTime <- 30.0;
Val_AI3DefenceWeaponPlasmaShockerAutoDieTime <- 25.0;

function Get_AI3DefenceWeapon_PlasmaShockerData(grade) {
    ::Val_AI3DefenceWeaponPlasmaShockerFireDelay = 2.0 - 0.2 * grade;
}
