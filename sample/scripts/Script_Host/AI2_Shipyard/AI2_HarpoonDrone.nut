// The harpoon drone flies to the core. Whoever shoots at it makes it come, and it bursts so near to him. Times in
// seconds, ranges in metres. The other one flies through the bonus round.

HarpoonDrone_HP <- 80;
HarpoonDrone_MoveSpeed <- 400.0; // cm a second
HarpoonDrone_Fuel <- 6;
HarpoonDrone_CoreDamage <- 1;
HarpoonDrone_AccelationTime <- 2.0;
HarpoonDrone_AccelationRate <- 1.5;
HarpoonDrone_Weapon_FireRange1 <- 3.0;

BonusHarpoonDrone_HP <- 40;
BonusHarpoonDrone_MoveSpeed <- 500.0;
