// The ghost runner runs to the core and does nothing else.

GhostRunner_HP <- 100; // without effect: AI2BaseData.nut has the health of all kinds
GhostRunner_MoveSpeed <- 600.0; // cm a second
GhostRunner_Fuel <- 7;
GhostRunner_CoreDamage <- 1;
