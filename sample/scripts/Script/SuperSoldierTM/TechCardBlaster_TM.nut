function ActiveData_Blaster_TM(grade, factor) {
    ActiveData_Blaster(grade, factor);
    ::CoolTime_Blaster <- 45 - 5 * grade;
}

function PassiveData_Blaster_TM(grade, factor) {
    PassiveData_Blaster(grade, factor);
}
