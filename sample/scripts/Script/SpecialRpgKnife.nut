// The special round: rockets and knives.
SpecialRpgKnife_WeaponIndex <- 1720;
BonusAmmoChance <- 20.0;                     // percent: two rockets instead of one
SpecialRpgKnife_RPGWarHeadMoveTime <- 3000;  // milliseconds until a rocket goes off by itself
