// One strong shot that marks its target. Shots at the weak always hurt more.

function ActiveData_Hunter(grade, factor) {
    ::CoolTime_Hunter <- 45 - 5 * grade;
    ::Duration_Hunter <- 4 + grade;    // of the mark
    ::Damage_Hunter <- 2 + 0.25 * grade + factor;    // times the usual
    ::ChargingTime_Hunter <- 1;
    ::DetectDistance <- 15;
    ::DetectTime <- 3;
}

function PassiveData_Hunter(grade, factor) {
    ::Damage_Hunter <- 0.04 * grade + factor;
}
