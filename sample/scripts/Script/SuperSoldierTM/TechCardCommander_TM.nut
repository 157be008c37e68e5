function ActiveData_Commander_TM(grade, factor) {
    ActiveData_Commander(grade, factor);
    ::CoolTime_Commander <- 50 - 5 * grade;
}

function PassiveData_Commander_TM(grade, factor) {
    PassiveData_Commander(grade, factor);
}
