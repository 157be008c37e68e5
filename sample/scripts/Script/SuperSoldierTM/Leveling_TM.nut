// Levels in game type 25, where everybody has the highest one.

function GetHP_TM(level) {
    ::CurHP <- 100;
}

function GetDamageRate_TM(level) {
    ::CurDamageRate <- 0.0;
}
