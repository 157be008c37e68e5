// Bombs that are shot into monsters.

CrossBow_BombExplosionTime <- 2.0; // seconds
CrossBow_BombOwnerDamage <- 1000.0;
CrossBow_BombAroundDamage <- 100.0;
CrossBow_BombDamageRange <- 8.0; // metres
