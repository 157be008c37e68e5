// A steady hand for a while. After each reload the shots hurt more.

function ActiveData_Marksman(grade, factor) {
    ::CoolTime_Marksman <- 50 - 5 * grade;
    ::Holdingtime_Marksman <- 5 + grade;
    ::Accuracy_Marksman <- 0.5 + 0.1 * grade;
}

function PassiveData_Marksman(grade, factor) {
    ::Holdingtime_Marksman <- 2 + 0.5 * grade;
    ::Damage_Marksman <- 0.04 * grade + factor;
    ::ShortenReloadTime_Marksman <- 0.05 * grade;
}
