// What one gem adds to its player's card, as a part of the usual value.

Ruby <- 0.01;           // damage dealt
HighRuby <- 0.02;
Sapphire <- -0.01;      // damage taken
HighSapphire <- -0.02;
Topaz <- 0.05;          // ammunition
HighTopaz <- 0.1;
Amethyst <- 0.01;       // speed
HighAmethyst <- 0.02;
