// A flag for the friends around it: explosive hits, healing, or some time to fight on after a fatal hit.

function ActiveData_Commander(grade, factor) {
    ::CoolTime_Commander <- 60 - 5 * grade;
    ::FlagTime_Commander <- 15000 + 2000 * grade;    // ms
    ::FlagRadius_Commander <- 8 + grade;
    ::OtherEffectPercent_Commander <- 0.5;    // for all but the player himself
    ::HealPerDamage_Commander <- 0.05 * grade;
    ::HealPerTime_Commander <- 2 + grade;    // each second
    ::GunpowderMakeTime_Commander <- 5000 - 500 * grade;    // ms
    ::GunpowderDamage_Commander <- (20 + 5 * grade) * (1 + factor);
    ::GunpowderRadius_Commander <- 2;
    ::ImmortalTime_Commander <- 2 + 0.5 * grade;
}

function PassiveData_Commander(grade, factor) {
    ::IncSecondWeaponDamage_Commander <- 1 + 0.1 * grade + factor;    // times the usual
    ::IncSecondWeaponRange_Commander <- 1 + 0.05 * grade;
}
