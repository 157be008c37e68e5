function ActiveData_Juggernaut_TM(grade, factor) {
    ActiveData_Juggernaut(grade, factor);
    ::CoolTime_Juggernaut <- 50 - 5 * grade;
}

function PassiveData_Juggernaut_TM(grade, factor) {
    PassiveData_Juggernaut(grade, factor);
}
