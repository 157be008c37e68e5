// The rocket launcher with rules of its own in matches against monsters: the sample has none.
AI_SpecialRpgKnife_WeaponIndex <- 65535;
