// The trooper who leaps at the players as soon as he is there. Times in seconds, ranges in metres.

JetPackTrooper_Weapon_FireRange1 <- 3.0;
JetPackTrooper_Weapon_Damage1 <- 10;
JetPackTrooper_Attack1_Interval1 <- 2.0;
JetPackTrooper_Strike_Delay1 <- 0.5;
JetPackTrooper_DamageRange <- 4.0;

// The leap goes to the level's storm node next to a player.
JetPackTrooper_StormSkillTargetFindRange <- 100.0;
JetPackTrooper_StormSkillDamageRange <- 5.0;
JetPackTrooper_StormSkillDamageValue <- 15.0;
JetPackTrooper_StormSkillLandingDelayTime <- 2.0;
JetPackTrooper_StormSkillSpeed <- 10.0; // how much faster than a fall

// After so much damage he may step aside. Lengths in cm.
JetPackTrooper_SideStep_ActiveSumDamage <- 60;
JetPackTrooper_SideStep_ActiveMinimumLength <- 400.0;
JetPackTrooper_SideStep_ActiveProbability <- 50;
JetPackTrooper_SideStep_SpeedRate <- 1.5;
JetPackTrooper_SideStep_MoveValue <- 300.0;
JetPackTrooper_SideStep_CoolTime <- 5.0;
JetPackTrooper_SideStepTime <- 0.8;
