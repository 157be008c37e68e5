function ActiveData_Demolition_TM(grade, factor) {
    ActiveData_Demolition(grade, factor);
    ::CoolTime_Demolition <- 40 - 5 * grade;
}

function PassiveData_Demolition_TM(grade, factor) {
    PassiveData_Demolition(grade, factor);
    ::ReuctionRatio <- 0.8;    // of the damage that distance takes away
}
