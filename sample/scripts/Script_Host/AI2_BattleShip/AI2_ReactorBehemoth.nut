// The last boss fights like the first one, but also bursts and calls drones. After six attacks it lies open for a while.
// Times in seconds, ranges in metres, speeds in cm a second.

ReactorB_HP <- 600;
ReactorB_MoveSpeed <- 400.0;
ReactorB_Fuel <- 300;
ReactorB_SearchCharacterRange <- 0.6; // in hundreds

// The shares of each hit that its armour keeps off, also while it is weak or its chest burns.
ReactorB_DamageDecrease <- 0.5;
ReactorB_WeaknessRate <- 0.0;
ReactorB_WeaknessTime <- 6.0;
ReactorB_WeakCount <- 5;

// It stamps on who is near.
ReactorB_DownAttackSearchRange <- 8.0;
ReactorB_DownAttackInRange <- 4.0;
ReactorB_DownAttackOutRange <- 7.0;
ReactorB_DownAttackInDamage <- 25.0;
ReactorB_DownAttackOutDamage <- 15.0;
ReactorB_DownAttackMoveTime <- 2.0;
ReactorB_DownAttackAngle <- 90.0;
ReactorB_DownAttackGlobalCool <- 3.0;

// Its gun follows the target. Who moves on is safe.
ReactorB_MachineGunSearchRange <- 60.0;
ReactorB_MachineGunWaitTime <- 1.0;
ReactorB_MachineGunFireTime <- 4.0;
ReactorB_MachineGunDamage <- 8.0; // a second
ReactorB_MachineGunRadius <- 1.5;
ReactorB_MachineGunAimMoveSpeed <- 1000.0;
ReactorB_MachineGunFireMoveSpeed <- 300.0;
ReactorB_MachineGunGlobalCool <- 3.0;

// The beam out of its chest burns on its whole line, and leaves magma.
ReactorB_BreastFireStartHP <- 70.0; // percent
ReactorB_BreastFireWaitTime <- 1.5;
ReactorB_BreastFireFireTime <- 6.0;
ReactorB_BreastFireDamage <- 15.0; // a second, like the next one
ReactorB_BreastFireMagmaDamage <- 10.0;
ReactorB_BreastFireMagmaTime <- 4.0;
ReactorB_BreastFireRadius <- 2.0;
ReactorB_BreastFireMoveSpeed <- 200.0;
ReactorB_BreastFireCoolTimeU <- 25.0; // above half of its health
ReactorB_BreastFireCoolTimeD <- 15.0;
ReactorB_BreastFireGlobalCool <- 3.0;

// The blank belongs to these names.
getroottable()["ReactorB_MachineGunDamageTick "] <- 0.5;
getroottable()["ReactorB_BreastFireDamageTick "] <- 0.5;

// It bursts at half its health, and later again.
ReactorB_NuclearBoomStartHP <- 70.0; // percent
ReactorB_NuclearBoomDamage <- 40.0;
ReactorB_NuclearBoomRadius <- 10.0;
ReactorB_NuclearBoomWaitTime <- 2.5;
ReactorB_NuclearBoomGlobalCool <- 3.0;
ReactorB_NuclearBoomCoolTimeU <- 35.0; // above half of its health
ReactorB_NuclearBoomCoolTimeD <- 25.0;

// Drones come in waves, one to each point.
ReactorB_SummonCount <- 4;
ReactorB_SummonPointCount <- 2;
ReactorB_SummonWaitTime <- 3.0;
ReactorB_SummonGlobalCool <- 3.0;
ReactorB_SummonCoolTime <- 30.0;
