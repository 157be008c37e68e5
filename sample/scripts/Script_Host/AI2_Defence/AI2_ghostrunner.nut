// The ghost runner runs to the core and does nothing else.

GhostRunner_HP <- 100;
GhostRunner_MoveSpeed <- 600.0; // cm a second
GhostRunner_Fuel <- 7;
GhostRunner_CoreDamage <- 1;
