// Factors of a player in a rage, in rooms where axes are thrown.

RageStateMoveSpeedRate <- 1.2;
RageStateAttackSpeedRate <- 1.3;
RageStateDecreaseDamageRate <- 0.7;
