function ActiveData_Panther_TM(grade, factor) {
    ActiveData_Panther(grade, factor);
    ::CoolTime_Panther <- 25 - 3 * grade;
}

function PassiveData_Panther_TM(grade, factor) {
    PassiveData_Panther(grade, factor);
}
