// The electric claw strikes the monster at which its owner aims, and others around that one. Metres and degrees.

AI2SpecialWeapon_ElectricClaw_Damage <- 60;
AI2SpecialWeapon_ElectricClaw_TargetSearchRange <- 12.0;
AI2SpecialWeapon_ElectricClaw_TargetSearchAngle <- 30.0;
AI2SpecialWeapon_ElectricClaw_ChainSearchRange <- 6.0;
AI2SpecialWeapon_ElectricClaw_VaildChainAngle <- 60.0;
AI2SpecialWeapon_ElectricClaw_BonusMoveSpeed <- 1.1;

// How many monsters at once, and the share of the damage for each in turn.
AI2SpecialWeapon_ElectricClaw_MaxTargetCount <- 4;
AI2SpecialWeapon_ElectricClaw_DamageDamping_Bounce1 <- 1.0;
AI2SpecialWeapon_ElectricClaw_DamageDamping_Bounce2 <- 0.7;
AI2SpecialWeapon_ElectricClaw_DamageDamping_Bounce3 <- 0.5;
AI2SpecialWeapon_ElectricClaw_DamageDamping_Bounce4 <- 0.3;
