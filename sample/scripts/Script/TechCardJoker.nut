// A shot that takes the card of whom it hits, for one use.

function ActiveData_Joker(grade, factor) {
    ::CoolTime_Joker <- 60 - 5 * grade;
    ::Duration_Joker <- 10 + 2 * grade;    // in which the victim can't use his card
    ::Damage_Joker <- (20 + 10 * grade) * (1 + factor);
}
