// The disaster is a giant. Badly hurt, it howls, and then rages: fast, hard, and with its third blow only.
// Times in seconds, ranges in cm.

Disaster_HP <- 600; // without effect: AI2BaseData.nut has the health of all kinds
Disaster_MoveSpeed <- 300.0;
Disaster_SearchCharacterRange <- 15.0; // metres
Disaster_Fuel <- 25;
Disaster_CoreDamage <- 3;

Disaster_ActiveBerserkHPRate <- 0.5; // of its health
Disaster_BerserkHowlingTime <- 2.0;
Disaster_BerserkTime <- 6.0;
Disaster_BerserkSpeed <- 600.0;
Disaster_BerserkDefense <- 0.5; // of the damage

Disaster_Weapon_DamageRange <- 500.0;
Disaster_Attack_Interval1 <- 1.75;
Disaster_Weapon_Damage1 <- 12;
Disaster_Weapon_FireRange1 <- 400.0;
Disaster_Strike_Delay1 <- 0.6;
Disaster_Attack_Interval2 <- 1.75;
Disaster_Weapon_Damage2 <- 14;
Disaster_Weapon_FireRange2 <- 400.0;
Disaster_Strike_Delay2 <- 0.7;
Disaster_Attack_Interval3 <- 2.0;
Disaster_Weapon_Damage3 <- 20;
Disaster_Weapon_FireRange3 <- 400.0;
Disaster_Strike_Delay3 <- 0.8;
