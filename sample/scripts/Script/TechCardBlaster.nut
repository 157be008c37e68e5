// A launcher with one warhead. Kills of soldiers make the next ones stronger.

function ActiveData_Blaster(grade, factor) {
    ::CoolTime_Blaster <- 60 - 5 * grade;
    ::Damage_Blaster <- (120 + 30 * grade) * (1 + factor);
    ::Radius_Blaster <- 4 + 0.5 * grade;
}

function PassiveData_Blaster(grade, factor) {
    ::IncreaseDamage_Blaster <- 0.05;    // for each kill
    ::MaxStack_Blaster <- grade + 1;    // kills that count
}
