function ActiveData_Joker_TM(grade, factor) {
    ActiveData_Joker(grade, factor);
    ::CoolTime_Joker <- 50 - 5 * grade;
}
