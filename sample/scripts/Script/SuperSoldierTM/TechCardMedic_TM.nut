function ActiveData_Medic_TM(grade, factor) {
    ActiveData_Medic(grade, factor);
    ::CoolTime_Medic <- 40 - 5 * grade;
}

function PassiveData_Medic_TM(grade, factor) {
    PassiveData_Medic(grade, factor);
    ::RecoveryHPPerSec <- 2 * grade;
    ::NoDamageInterval <- 5.0;    // without a hit, until it begins
}
