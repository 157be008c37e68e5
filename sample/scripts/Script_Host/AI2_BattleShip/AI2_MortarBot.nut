// The robot that lobs shells. It aims for a second after the delay. Times in seconds, lengths in metres.

MortarBot_Weapon_Range <- 20.0;
MortarBot_Weapon_Interval <- 4.0;
MortarBot_Weapon_Delay <- 0.5;
MortarBot_Weapon_ProjectileAngle <- 60.0;
MortarBot_Weapon_Damage <- 25.0;
MortarBot_Weapon_DamageRange <- 4.0;
MortarBot_Weapon_ProjectilSpeed <- 12.0;

// After so much damage it may step aside: each hit counts twice. Lengths in cm.
MortarBot_SideStep_ActiveSumDamage <- 120;
MortarBot_SideStep_ActiveMinimumLength <- 400.0;
MortarBot_SideStep_ActiveProbability <- 50;
MortarBot_SideStep_SpeedRate <- 1.5;
MortarBot_SideStep_MoveValue <- 300.0;
MortarBot_SideStep_CoolTime <- 5.0;
MortarBot_SideStepTime <- 0.8;
