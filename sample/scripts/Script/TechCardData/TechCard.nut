// What all tech cards of the Wave modes share.
//
// Each card has a file of its own. A function fills in the values of the active skill (grade 1 to 4, from level 5 on),
// another one those of the passive skill (grade 1 to 5); both also get the factor of the card's enchant level. Times are
// seconds, distances metres. In game type 25 the functions of SuperSoldierTM/ take their place.

nMaxEnchantFactor <- 6;    // levels from 0 on
fEnchantFactor <- 0.0;

function GetEnchantFactor(level) {
    ::fEnchantFactor <- 0.05 * level;
}

// More ammunition with each level, as a part of what a weapon holds
function SetAmmoRate(level) {
    ::AmmoRate <- 0.02 * (level - 1);
}
