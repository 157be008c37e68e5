// The kaboom pot is a living bomb: it runs at people and placed weapons, and bursts when it dies. Ranges in metres.

KaboomPot_HP <- 80; // without effect: AI2BaseData.nut has the health of all kinds
KaboomPot_MoveSpeed <- 500.0; // cm a second
KaboomPot_SearchRange <- 10.0;
KaboomPot_Fuel <- 5;
KaboomPot_CoreDamage <- 1;

// What its blast does to whom.
KaboomPot_BoomRange <- 6.0;
KaboomPot_Damage4Monster <- 60.0;
KaboomPot_Damage4User <- 25.0;
KaboomPot_Damage4Tower <- 40.0;
KaboomPot_Weapon_Delay <- 1.0; // seconds
