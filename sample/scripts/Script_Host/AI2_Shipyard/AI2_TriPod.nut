// The Shipyard's boss rises out of the ground, 45 m below its start point. The level's nodes 40 to 45 are the ends of its
// laser, two by two, and where its missiles begin to look for players. Times in seconds, ranges in metres.

TriPod_HP <- 3000;

TriPod_LaserSkillDamage <- 15;
TriPod_LaserSkillDamageRange <- 1.0; // half of what it reaches to each side
TriPod_LaserSkillReadyTime <- 2.0;
TriPod_LaserSkillTime <- 6.0;
TriPod_LaserSkillWaitTime <- 1.0;

TriPod_MissileSkillAimTime <- 5;
TriPod_MissileSkillAimSpeed <- 250.0; // cm a second
TriPod_MissileSkillAimRange <- 2.0;
TriPod_MissileSkillLockOnTime <- 3;
TriPod_MissileSkillBoomTime <- 1.0;
TriPod_MissileSkillDamage <- 25;
TriPod_MissileSkillDamageRange <- 5.0;

// The later phases begin at so many percent of its health.
AI2_TriPod_Phase_2 <- 70;
AI2_TriPod_Phase_3 <- 35;
TriPod_SkillCoolTime_Phase1 <- 6.0;
TriPod_LaserSkillRate_Phase1 <- 50.0; // percent, as the next one
TriPod_MissileSkillRate_Phase1 <- 50.0;
TriPod_SkillCoolTime_Phase2 <- 4.0;
TriPod_LaserSkillRate_Phase2 <- 50.0;
TriPod_MissileSkillRate_Phase2 <- 50.0;
TriPod_SkillCoolTime_Phase3 <- 2.0;
TriPod_LaserSkillRate_Phase3 <- 40.0;
TriPod_MissileSkillRate_Phase3 <- 60.0;
