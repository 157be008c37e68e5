// The stagger walks slowly and strikes hard. Who steps away in time isn't hit. Times in seconds, ranges in metres.

Stagger_HP <- 100; // without effect: AI2BaseData.nut has the health of all kinds
Stagger_MoveSpeed <- 3.5; // metres a second
Stagger_SearchCharacterRange <- 12.0;
Stagger_Fuel <- 5;
Stagger_CoreDamage <- 1;

Stagger_Attack1_Interval1 <- 2.5;
Stagger_Weapon_Damage1 <- 15;
Stagger_Weapon_FireRange1 <- 3.0;
Stagger_Strike_Delay1 <- 0.8;
