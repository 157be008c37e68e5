// A gun that slows down whom it hits. Its player runs faster.

function ActiveData_Shock(grade, factor) {
    ::CoolTime_Shock <- 45 - 5 * grade;
    ::Duration_Shock <- 2 + 0.5 * grade;
    ::Damage_Shock <- (20 + 5 * grade) * (1 + factor);
    ::ReShockDelayTime_Shock <- 2;    // until the next shock
    ::DecreaseMoveSpeed_Shock <- 0.3 + 0.05 * grade;
    ::Stack_Shock <- 2 + grade;    // shots
}

function PassiveData_Shock(grade, factor) {
    ::IncreaseMoveSpeed_Shock <- 0.02 * grade;
}
