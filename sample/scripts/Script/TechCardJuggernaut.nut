// Less damage for a while, and always more health.

function ActiveData_Juggernaut(grade, factor) {
    ::CoolTime_Juggernaut <- 60 - 5 * grade;
    ::HoldingTime_Juggernaut <- 5 + grade;
    ::DamageReduce_Juggernaut <- -0.3 - 0.05 * grade;    // what it adds to the damage, as a part
}

function PassiveData_Juggernaut(grade, factor) {
    ::IncreaseHP_Juggernaut <- 0.05 * grade + factor;
    ::JuggernautEffectType <- 1;
    ::JuggernautEffectTime <- 3;
}
