// An ampoule that heals friends and poisons enemies. The player himself heals all the time.

function ActiveData_Medic(grade, factor) {
    ::CoolTime_Medic <- 45 - 5 * grade;
    ::HealHP_Medic <- ((30 + 10 * grade) * (1 + factor)).tointeger();
    ::Radius_Medic <- 4 + 0.5 * grade;
    ::DoTDamage_Medic <- 3 + grade;    // each second
    ::DoTHoldingTime_Medic <- 4 + grade;
}

function PassiveData_Medic(grade, factor) {
    ::HoTSelf_Medic <- grade;
}
