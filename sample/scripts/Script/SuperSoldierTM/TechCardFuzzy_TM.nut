function ActiveData_Fuzzy_TM(grade, factor) {
    ActiveData_Fuzzy(grade, factor);
    ::A_Cooltime_Fuzzy <- 40 - 5 * grade;
}
