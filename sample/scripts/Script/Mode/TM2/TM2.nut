// The tagging mode.

GroggyTime <- 10;  // seconds that somebody who is down can still be helped up
GroggyPV <- 100;   // for the clients
TagTime <- 2.2;    // seconds that it takes to help him up
TagDist <- 250.0;  // cm, to whoever does it
TagHP <- 50;       // his health then
