// The acid pot is a living bomb like the kaboom pot. Its acid slows other monsters down. Ranges in metres.

AcidPot_HP <- 80; // without effect: AI2BaseData.nut has the health of all kinds
AcidPot_MoveSpeed <- 450.0; // cm a second
AcidPot_SearchRange <- 10.0;
AcidPot_Fuel <- 5;
AcidPot_CoreDamage <- 1;

AcidPot_BoomRange <- 6.0;
AcidPot_Damage4Monster <- 20.0;
AcidPot_Damage4User <- 15.0;
AcidPot_Damage4Tower <- 60.0;
