// The elite is like other disasters (AI2_Defence/AI2_disaster.nut), but strikes harder, and rages until it dies.

EliteDisaster_ActiveBerserkHPRate <- 0.4; // of its health
EliteDisaster_BerserkTime <- 10.0;        // seconds that clients are told
EliteDisaster_BerserkSpeed <- 650.0;      // cm a second
EliteDisaster_BerserkDefense <- 0.5;      // of the damage

EliteDisaster_Weapon_Damage1 <- 18;
EliteDisaster_Weapon_Damage2 <- 21;
EliteDisaster_Weapon_Damage3 <- 28;
