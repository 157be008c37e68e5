// A grenade that sticks and goes off several times. The next hit on its player does no harm, then not for a while.

function ActiveData_Fuzzy(grade, factor) {
    ::A_Cooltime_Fuzzy <- 50 - 5 * grade;
    ::A_BoomCount_Fuzzy <- 2 + grade;
    ::A_BoomTime_Fuzzy <- 1;    // from one to the next
    ::A_BoomDamage_Fuzzy <- (20 + 5 * grade) * (1 + factor);
    ::A_BoomRange_Fuzzy <- 3;
    ::A_FinalBoomDamage_Fuzzy <- (60 + 20 * grade) * (1 + factor);
    ::A_FinalBoomRange_Fuzzy <- 5;
}

function PassiveData_Fuzzy(grade, factor) {
    ::P_Cooltime_Fuzzy <- 40 - 5 * grade;
}
