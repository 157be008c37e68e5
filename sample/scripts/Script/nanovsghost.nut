// What a mutant's gauge gains in matches with a human boss, for each step that he takes or stands still.

GhostMovieGaugeRate <- 0.5;
GhostStopGaugeRate <- 2.0;
