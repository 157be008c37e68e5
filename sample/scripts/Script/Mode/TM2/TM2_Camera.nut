// From where clients show how the bombers come, for each bomb site of a map: position, then rotation. A map without them
// is bombed where the GPS is, not at the nearest site.

TM2_30_CamPos_GRA <- "0 450 -2400 0.15 0 0 0.99";
TM2_30_CamPos_GRB <- "0 450 2400 0 0.99 -0.15 0";
TM2_30_CamPos_BLA <- "0 450 0 0.3 0 0 0.95"; // the depot has two sites
TM2_30_CamPos_BLB <- "0 450 0 0.3 0 0 0.95";
