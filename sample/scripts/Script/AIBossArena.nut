// The phoenix of the boss arena. Times in milliseconds, lengths in centimetres.

// Its breath follows somebody over the ground, and leaves magma.
AI_BossPhoenixBreath_BreathTime <- 6000.0;
AI_BossPhoenixBreath_ChaseSpeed <- 0.3; // a millisecond
AI_BossPhoenixBreath_MagmaDamage <- 10.0;
AI_BossPhoenixBreath_MagmaRange <- 200.0;
AI_BossPhoenixBreath_MagmaLifeTime <- 4000;
AI_BossPhoenixBreath_MagmaGapTime <- 500;

AI_BossPhoenixFeather_Phase1_TargetCount <- 5; // at most 13
AI_BossPhoenixFeather_Phase2_TargetCount <- 7;
AI_BossPhoenixFeather_Phase3_TargetCount <- 9;
AI_BossPhoenixFeather_Range <- 350;
AI_BossPhoenixFeather_Damage <- 40.0;
AI_BossPhoenixFeather_TargetTime <- 1000;
AI_BossPhoenixFeather_FlyTime <- 1000;
AI_BossPhoenixFeather_WarningTime <- 1500;

AI_BossPhoenixTornado_Phase1_TargetCount <- 3; // at most 10
AI_BossPhoenixTornado_Phase2_TargetCount <- 4;
AI_BossPhoenixTornado_Phase3_TargetCount <- 6;
AI_BossPhoenixTornado_Speed <- 1.5; // of the phoenix meanwhile, up to 3
AI_BossPhoenixTornado_Range <- 250;
AI_BossPhoenixTornado_ActivateTime <- 10000; // in which it catches somebody
AI_BossPhoenixTornado_FlyTime <- 4000;
AI_BossPhoenixTornado_Damage <- 30;

// Monsters of a bonus round walk along patterns of respawn points: how many there are. The quarry has none.
AI_BossArena_BonusRound_MaxPattern <- 0;
