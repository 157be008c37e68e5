// The mission card with targets that stand up again: after how many seconds.

Kings_FixedTarget_RespawnMinTime <- 2;
Kings_FixedTarget_RespawnMaxTime <- 5;
