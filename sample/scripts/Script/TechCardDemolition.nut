// A charge that its player throws and sets off. He also explodes when he dies.

function ActiveData_Demolition(grade, factor) {
    ::CoolTime_Demolition <- 50 - 5 * grade;
    ::Damage_Demolition <- (150 + 30 * grade) * (1 + factor);
    ::Radius_Demolition <- 5 + 0.5 * grade;
    ::ObjectHP_Demolition <- 100 + 50 * grade;    // enemies can shoot it
}

function PassiveData_Demolition(grade, factor) {
    ::Damage_Demolition <- (30 + 10 * grade) * (1 + factor);
    ::Radius_Demolition <- 3 + 0.2 * grade;
}

function SetDefaultData_Demolition() {
    ::DemoltionDamageBonus <- 0.5;    // against structures
}
