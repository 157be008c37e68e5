// Parasites, the human boss and the terminator, in game type 14 with its expansion. Times are in seconds.

Zeda4_Expansion_MaxParasiteCountPerRound <- 3;        // grenades of a mutant
Zeda4_Expansion_DecreaseHPByParasiteSkill <- 100;     // health that each of them costs him
Zeda4_Expansion_ParasiteGrenade_BoomTime <- 6;        // so long after the throw it can infect
Zeda4_Expansion_MaxParasiteInfectionCount <- 3;       // people
Zeda4_Expansion_ParasiteInfectionTime <- 8.0;         // until they are mutants
Zeda4_Expansion_ParasiteMaxHelth <- 120;              // others can shoot it out before

Zeda4_Expansion_HumanBossRecoverHP <- 200;            // for each mutant that he kills with his blade
Zeda4_Expansion_DecisionNanoAlivePlayerCount <- 8;    // in play, for a terminator to appear
Zeda4_Expansion_StartArchDevilTerminatorHP <- 6000;
