// The sice crab blows bubbles, which burst and leave poison for 3 s. Times in seconds, ranges in metres.

SiceCrab_HP <- 250;
SiceCrab_MoveSpeed <- 250.0; // cm a second
SiceCrab_SearchCharacter <- 0.2; // in hundreds
SiceCrab_Fuel <- 10;
SiceCrab_CoreDamage <- 2;

SiceCrab_SkillActiveRate <- 10.0; // percent, in each frame
SiceCrab_Skill_delay <- 1.5;
SiceCrab_Skill_delayDefenseRate <- 0.5; // so much of the damage reaches it meanwhile
SiceCrab_Skill_Interval <- 4.0;
SiceCrab_Skill_ProjectilSpeed <- 8.0;
SiceCrab_Skill_DamageRange <- 3.0;
SiceCrab_Skill_Damage <- 15.0;
SiceCrab_Skill_PoisonDamageRange <- 3.0;
SiceCrab_Skill_PoisonDamage <- 3.0;
SiceCrab_Skill_PoisonDamageCooltime <- 0.5;
