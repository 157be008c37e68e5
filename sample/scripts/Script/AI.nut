// Three beams, each after a player of its own, and a wave to run from.

AI_BossMultiBeam_ShotTime <- 2000; // ms
AI_BossMultiBeam_Speed <- 300; // cm a second
AI_BossMultiBeam_Damage <- 20; // a second
AI_BossLaserWave_ZoneSize <- 1000.0;
AI_BossLaserWave_Speed <- 500.0;
AI_BossLaserWave_Damage <- 10;
// The engineer. Times in milliseconds, lengths in centimetres.

AI_BossSpinAttack_CoolTime_1 <- 6000; // after the cannon, too, and the other way round
AI_BossSpinAttack_CoolTime_2 <- 5000;
AI_BossSpinAttack_CoolTime_3 <- 4000;
AI_BossSpinAttack_Percent_1 <- 40; // how often he uses it, in each of his phases
AI_BossSpinAttack_Percent_2 <- 50;
AI_BossSpinAttack_Percent_3 <- 60;
AI_BossDashAttack_Percent_1 <- 40;
AI_BossDashAttack_Percent_2 <- 50;
AI_BossDashAttack_Percent_3 <- 60;
AI_BossDashAttack_CoolTime <- 8000;
AI_BossFireCannon_CoolTime_1 <- 6000;
AI_BossFireCannon_CoolTime_2 <- 5000;
AI_BossFireCannon_CoolTime_3 <- 4000;
AI_BossFireCannon_Percent_1 <- 40;
AI_BossFireCannon_Percent_2 <- 50;
AI_BossFireCannon_Percent_3 <- 60;
AI_BossFireCannon_Boom_Size <- 250.0;
AI_BossFireCannon_Fire_ShotInterval <- 400.0;
AI_BossFireCannon_ShotCount_1 <- 3; // in his first phase
AI_BossFireCannon_ShotCount_2 <- 4;
AI_BossFireCannon_ShotCount_3 <- 6;
AI_BossFireCannon_Fire_Speed <- 10; // the higher, the sooner shells land

// The assassin. Speeds are rates on his own.

AI_AssassinFury_PowerUp <- 5.0; // on the damage of all monsters
AI_AssassinFury_MoveSpeed <- 1.5;
AI_AssassinSpinAttack_Damage <- 10.0;
AI_AssassinSpinAttack_Length <- 300.0;
AI_AssassinSpinAttack_Delay <- 0.5; // seconds between two hits
AI_AssassinSpinAttack_MoveSpeed <- 2.0;
AI_AssassinCutNeck_Damage <- 40;
AI_AssassinCutNeck_MoveSpeed <- 2.0;
AI_AssassinCutNeck_Phase1_Percent <- 40;
AI_AssassinCutNeck_Phase1_CoolTime <- 6000; // ms
AI_AssassinCutNeck_Phase2_Percent <- 50;
AI_AssassinCutNeck_Phase2_CoolTime <- 5000; // ms
AI_AssassinCutNeck_Phase3_Percent <- 60;
AI_AssassinCutNeck_Phase3_CoolTime <- 4000; // ms
AI_AssassinSpinAttack_Phase1_Percent <- 40;
AI_AssassinSpinAttack_Phase1_CoolTime <- 6000; // ms
AI_AssassinSpinAttack_Phase2_Percent <- 50;
AI_AssassinSpinAttack_Phase2_CoolTime <- 5000; // ms
AI_AssassinSpinAttack_Phase3_Percent <- 60;
AI_AssassinSpinAttack_Phase3_CoolTime <- 4000; // ms
AI_AssassinInvisible_StartSkill_1 <- 55; // percent of his health at which he hides once more

// While he hides, in percent of his full health: what he gains in a second and in all, and the damage that ends it
AI_AssassinInvisible_GainPerTick <- 2.0;
AI_AssassinInvisible_TotalGainHP <- 20.0;
AI_AssassinInvisible_PhaseDamage_2 <- 3.0;
AI_AssassinInvisible_PhaseDamage_3 <- 6.0;
AI_AssassinInvisible_PhaseDamage_4 <- 9.0;
AI_AssassinInvisible_PhaseDamage_End <- 12.0;

// The soldiers of the Wave mode. Speeds are rates on their own, chances are percent.

MoveSpeed <- 1.0;
FastMoveSpeed <- 1.3; // to catch up with the squad
AttackPointMoveSpeed <- 1.2;
SettingAttackSpeed <- 1.0;
StandAttackSpeed <- 1.0;
SlidingMoveSpeed <- 1.5;
SlidingAttackRate <- 30; // they slide to their place in an attack
ProneAttackRate <- 20; // and lie down there
LastStandRate <- 10; // they go on for a while after a fatal hit
SquadMoveSpeed <- 400.0; // cm a second
SquadSearchRange <- 2100.0;
TargetSearchAngle <- 90.0; // on the middle lane squads look ahead only
