// A shield that stops blasts. Put on the ground it explodes, and its player hides for a while.

function ActiveData_Shield(grade, factor) {
    ::CoolTime_Shield <- 60 - 5 * grade;
    ::Damage_Shield <- (120 + 20 * grade) * (1 + factor);
    ::MeleeDamage_Shield <- 60 + 10 * grade;
    ::Radius_Shield <- 4 + 0.5 * grade;
    ::HideTime_Shield <- 3 + grade;
    ::HideMoveSpeed_Shield <- 0.1;
    ::ShieldHideEffectTime <- 1;
    ::ShieldExplosionTime <- 5;
    ::ShieldExplosionAngle <- 60;
}

function PassiveData_Shield(grade, factor) {
}
