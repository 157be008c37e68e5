// The first boss drops onto the deck. After five attacks it lies open for a while. Times in seconds, ranges in metres,
// speeds in cm a second.

Behemoth_HP <- 600;
Behemoth_MoveSpeed <- 400.0;
Behemoth_Fuel <- 200;
Behemoth_SearchCharacterRange <- 0.6; // in hundreds

// The shares of each hit that its armour keeps off, also while it is weak or its chest burns.
Behemoth_DamageDecrease <- 0.5;
Behemoth_WeaknessRate <- 0.0;
Behemoth_WeaknessTime <- 6.0;
Behemoth_WeakCount <- 5;
Behemoth_Weakness_StartDelayTime <- 1.0;

// It stamps on who is near.
Behemoth_DownAttackSearchRange <- 8.0;
Behemoth_DownAttackInRange <- 4.0;
Behemoth_DownAttackOutRange <- 7.0;
Behemoth_DownAttackInDamage <- 25.0;
Behemoth_DownAttackOutDamage <- 15.0;
Behemoth_DownAttackMoveTime <- 2.0;
Behemoth_DownAttackAngle <- 90.0;
Behemoth_DownAttackGlobalCool <- 3.0;

// Its gun follows the target. Who moves on is safe.
Behemoth_MachineGunSearchRange <- 60.0;
Behemoth_MachineGunWaitTime <- 1.0;
Behemoth_MachineGunFireTime <- 4.0;
Behemoth_MachineGunDamage <- 8.0; // a second
Behemoth_MachineGunRadius <- 1.5;
Behemoth_MachineGunAimMoveSpeed <- 1000.0;
Behemoth_MachineGunFireMoveSpeed <- 300.0;
Behemoth_MachineGunGlobalCool <- 3.0;

// The beam out of its chest burns on its whole line, and leaves magma.
Behemoth_BreastFireStartHP <- 70.0; // percent
Behemoth_BreastFireWaitTime <- 1.5;
Behemoth_BreastFireFireTime <- 6.0;
Behemoth_BreastFireDamage <- 15.0; // a second, like the next one
Behemoth_BreastFireMagmaDamage <- 10.0;
Behemoth_BreastFireMagmaTime <- 4.0;
Behemoth_BreastFireRadius <- 2.0;
Behemoth_BreastFireMoveSpeed <- 200.0;
Behemoth_BreastFireCoolTimeU <- 25.0; // above half of its health
Behemoth_BreastFireCoolTimeD <- 15.0;
Behemoth_BreastFireGlobalCool <- 3.0;

// The blank belongs to these names.
getroottable()["Behemoth_MachineGunDamageTick "] <- 0.5;
getroottable()["Behemoth_BreastFireDamageTick "] <- 0.5;
