// The elite is like other staggers (AI2_Defence/AI2_Stagger.nut), but strikes harder.

EliteStagger_Weapon_Damage1 <- 24;
