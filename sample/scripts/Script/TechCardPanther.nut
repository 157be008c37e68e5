// Warheads that have to be charged. Up to some of them wait for their use.

function ActiveData_Panther(grade, factor) {
    ::CoolTime_Panther <- 30 - 3 * grade;    // until there is one more
    ::Damage_Panther <- (80 + 20 * grade) * (1 + factor);
    ::Radius_Panther <- 3 + 0.3 * grade;
    ::ChargingTime_Panther <- 1.5;
    ::MaxDistance_Panther <- 40;
    ::MinDistance_Panther <- 5;
}

function PassiveData_Panther(grade, factor) {
    ::MaxStack_Panther <- grade > 3 ? 3 : grade > 1 ? 2 : 1;
}
