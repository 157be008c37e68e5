// The plasma shocker of the defence maps slows down one monster after another.

DefenceWeapon_PlasmaShocker_Damage <- 10;

Val_AI2DefenceWeaponPlasmaShockerHP <- 0;
Val_AI2DefenceWeaponPlasmaShockerRange <- 0.0; // metres
Val_AI2DefenceWeaponPlasmaShockerFireDelay <- 0.0; // seconds
Val_AI2DefenceWeaponPlasmaShockerCoolTime <- 0.0;

// By grade, from 1 to 3.
AI2_PlasmaShocker_HP <- [1000, 1500, 2000];
AI2_PlasmaShocker_FireDelay <- [2.0, 1.5, 1.0];

function Get_AI2DefenceWeapon_PlasmaSHockerData(grade) {
    local place = grade < 1 ? 0 : grade > 3 ? 2 : grade - 1;
    ::Val_AI2DefenceWeaponPlasmaShockerHP = ::AI2_PlasmaShocker_HP[place];
    ::Val_AI2DefenceWeaponPlasmaShockerRange = 8.0;
    ::Val_AI2DefenceWeaponPlasmaShockerFireDelay = ::AI2_PlasmaShocker_FireDelay[place];
}

// The same under the name by which its cool time is asked for.
function Get_AI2DefenceWeapon_PlasmaShockerData(grade) {
    Get_AI2DefenceWeapon_PlasmaSHockerData(grade);
}
