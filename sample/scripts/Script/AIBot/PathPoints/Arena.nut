// Routes of bots over the arena. Areas and path points are those of the level.

arena_loop_1 <- "centre, east";           // a loop by its own name
arena_loop_yard_1 <- "centre, east";      // a random loop: one of these
arena_loop_yard_2 <- "east, centre";

arena_bl_common_1 <- "home_bl, centre, loop_yard";
arena_bl_rifle_1 <- "home_bl, loop_yard";
arena_gr_common_1 <- "home_gr, centre, loop_yard";
arena_gr_sniper_1 <- "home_gr, arena_loop_1";

// From one area to the next, point by point.
arena_home_bl_centre_1 <- "1, 2";
arena_centre_home_bl_1 <- "2, 1";
arena_home_gr_centre_1 <- "3, 2";
arena_centre_home_gr_1 <- "2, 3";
arena_centre_east_1 <- "2, 7, 4";
arena_east_centre_1 <- "4, 7, 2";

arena_jump_1 <- "2, 7";

// In percent.
arena_bl_rifle <- 60;
arena_gr_sniper <- 80;
arena_bl_walk_default <- 10;
arena_gr_walk_default <- 10;
arena_bl_walk_40_1 <- "2, 4";
arena_gr_walk_40_1 <- "2, 4";
arena_bl_grenade_default <- 5;
arena_gr_grenade_default <- 5;
arena_bl_grenadeattackpoint <- "2";
arena_gr_grenadeattackpoint <- "2";
