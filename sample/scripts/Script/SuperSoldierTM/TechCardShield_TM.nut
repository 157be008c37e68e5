function ActiveData_Shield_TM(grade, factor) {
    ActiveData_Shield(grade, factor);
    ::CoolTime_Shield <- 50 - 5 * grade;
}
