function ActiveData_Marksman_TM(grade, factor) {
    ActiveData_Marksman(grade, factor);
    ::CoolTime_Marksman <- 40 - 5 * grade;
}

function PassiveData_Marksman_TM(grade, factor) {
    PassiveData_Marksman(grade, factor);
}
