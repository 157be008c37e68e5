// Friendly bombers fly over the boss of the Shipyard, in round 15. Times in seconds.

AI2_ShipyardAirBomberEvent_StartDelay <- 5.0;  // of the round
AI2_ShipyardAirBomberEvent_BomberCycle <- 15.0;
AI2_ShipyardAirBomberEvent_BomberDamageDelay <- 3.0; // until the first of two bombs
AI2_ShipyardAirBomberEvent_BomberDamage <- 200;

// Ways to fly: how often each is taken, two marks for the clients, then the least and most time between both bombs.
AI2_ShipyardAirBomberEvent_AirPlanePatternCount <- 3;
AI2_ShipyardAirBomberEvent_AirPlanePattern1 <- "50,0,0 0.5 0.5";
AI2_ShipyardAirBomberEvent_AirPlanePattern2 <- "25,1,0 0.5 1.5";
AI2_ShipyardAirBomberEvent_AirPlanePattern3 <- "25,1,1 1.0 2.0";
