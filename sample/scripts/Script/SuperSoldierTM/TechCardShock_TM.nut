function ActiveData_Shock_TM(grade, factor) {
    ActiveData_Shock(grade, factor);
    ::CoolTime_Shock <- 40 - 5 * grade;
}

function PassiveData_Shock_TM(grade, factor) {
    PassiveData_Shock(grade, factor);
}
