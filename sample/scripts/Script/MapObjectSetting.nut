// Air strikes of the Wave modes, and what creeps give.

// Kills that earn a team a strike
FighterBoomberActiveScore <- 10;
FighterBoomberActiveScoreEasy <- 8;
FighterBoomberActiveScoreOneWay <- 20;

// Milliseconds: from the call to the first aircraft, how long it bombs, from one bomb to the next, how long it burns
BomberStartWait <- 2000;
BomberDamageTime <- 3000;
BomberDamageGap <- 1000;
BomberEffectTime <- 5000;
BomberMovingTimeRatioByLength <- 0.5; // for each cm of its way

// Each bomb, to the caller's own players and to everybody else
BomberDamageToPlayer <- 10;
BomberDamageToAI <- 60;

// What a buff creep gives a team's soldiers: parts more, and for how many seconds
TeamBuff_AIHPRate <- 0.3;
TeamBuff_AIDamageRate <- 0.3;
TeamBuff_AITime <- 60.0;

// The most that a mortar's shell does, on one-way maps and on all others
MortarOneWay <- 600.0;
MortarNangpaLa <- 400.0;
