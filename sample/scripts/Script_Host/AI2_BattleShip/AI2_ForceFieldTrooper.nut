// The trooper who dashes at players and raises a force field. Times in seconds, ranges in metres, rates in percent: he
// draws ten times a second.

ForceFieldTrooper_Weapon_FireRange1 <- 3.0;
ForceFieldTrooper_Weapon_Damage1 <- 12;
ForceFieldTrooper_Attack1_Interval1 <- 2.5;
ForceFieldTrooper_Strike_Delay1 <- 0.6;
ForceFieldTrooper_DamageRange <- 4.0;

// Stands for two seconds, then takes only a part of all damage.
ForceFieldTrooper_ForceFieldSkillRate <- 4.0;
ForceFieldTrooper_ForceFieldSkillDefenceRatio <- 3.0;
ForceFieldTrooper_ForceFieldSkillActiveTime <- 5.0;
ForceFieldTrooper_ForceFieldSkillReloadTime <- 10.0;

// Only between these two distances, and until he is near.
ForceFieldTrooper_DashSkillRate <- 10.0;
ForceFieldTrooper_DashSkillSpeedRatio <- 2.0;
ForceFieldTrooper_DashSkillTargetMinimumRange <- 6.0;
ForceFieldTrooper_DashSkillTargetMaximumRange <- 20.0;
ForceFieldTrooper_DashSkillTargetFireRange <- 3.0;
ForceFieldTrooper_DashSkillActiveTime <- 3.0;

// After so much damage he may step aside. Lengths in cm.
ForceFieldTrooper_SideStep_ActiveSumDamage <- 60;
ForceFieldTrooper_SideStep_ActiveMinimumLength <- 400.0;
ForceFieldTrooper_SideStep_ActiveProbability <- 50;
ForceFieldTrooper_SideStep_SpeedRate <- 1.5;
ForceFieldTrooper_SideStep_MoveValue <- 300.0;
ForceFieldTrooper_SideStep_CoolTime <- 5.0;
ForceFieldTrooper_SideStepTime <- 0.8;
