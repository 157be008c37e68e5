// The elite is like other spark moles (AI2_Defence/AI2_SparkMole.nut), but strikes harder.

EliteSparkMole_Weapon_Damage1 <- 13;
EliteSparkMole_Weapon_Damage2 <- 18;
