// The mission card with boxes that the commander breaks. The level has them in layers: the first one's are called
// Breakable1000, Breakable1001 and so on, the second one's begin with Breakable2000.

KM_CUBE_CUBE_MAX_LEVEL <- 1;   // layers of the level
KM_CUBE_CUBE_PLAY_LEVEL <- 0;  // the two answers
KM_CUBE_CUBE_BOX_COUNT <- 0;

/// How many layers so many players need.
function GetKingsModeCubeLevel(players) {
    ::KM_CUBE_CUBE_PLAY_LEVEL = 1;
}

function GetKingsModeCubeCount(layer) {
    ::KM_CUBE_CUBE_BOX_COUNT = 5;
}
