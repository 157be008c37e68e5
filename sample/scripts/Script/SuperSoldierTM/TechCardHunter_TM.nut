function ActiveData_Hunter_TM(grade, factor) {
    ActiveData_Hunter(grade, factor);
    ::CoolTime_Hunter <- 40 - 5 * grade;
}

function PassiveData_Hunter_TM(grade, factor) {
    PassiveData_Hunter(grade, factor);
}
