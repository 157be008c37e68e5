// The mission card with targets that glide by. All times are in seconds.

Kings_ShootMove_TargetMoveTime <- 6;
Kings_ShootMove_TargetRespawnMinTime <- 1.0;  // between two targets
Kings_ShootMove_TargetRespawnMaxTime <- 3.0;
