// The elite is like other demolishers (AI2_Defence/AI2_demolisher.nut), but strikes harder and hardens more often.

EliteDemolisher_SkillActiveRate <- 20.0; // percent of the hits
EliteDemolisher_SkillActiveTime <- 5.0;  // seconds
EliteDemolisher_SkillDefenseRate <- 0.4; // of the damage
EliteDemolisher_SkillSpeedRate <- 1.8;   // of its speed

// Its claws hurt placed weapons (Tower) and people (User).
EliteDemolisher_Weapon_Damage1Tower <- 45;
EliteDemolisher_Weapon_Damage2Tower <- 60;
EliteDemolisher_Weapon_Damage1User <- 20;
EliteDemolisher_Weapon_Damage2User <- 26;
